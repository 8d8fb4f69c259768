namespace Kelvarin.Tests;

// The drawing tests again, the way a graphics card draws.

public sealed class CardRendererTests(CardWindowFixture fixture) : RendererTests(fixture);

public sealed class CardWorldDrawingTests(CardWindowFixture fixture) : WorldDrawingTests(fixture);

public sealed class CardPostProcessPictureTests(CardWindowFixture fixture) : PostProcessPictureTests(fixture);

public sealed class CardTileSeamTests(CardWindowFixture fixture) : TileSeamTests(fixture);
