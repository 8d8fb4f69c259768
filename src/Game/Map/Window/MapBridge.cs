using NetMsg.Map;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>
/// Opens the map's page in its web view, and translates between the page's messages and the map window. It also reports the player's
/// position, to the page and to the server.
/// </summary>
public sealed partial class MapBridge : AssetNodeWidget
{
    const string WebMapHtml = "WebMapHtml";

    /// <summary>Metres of a degree of latitude, on a globe of a radius of 6371001 metres.</summary>
    const double MetresPerDegree = 111194.94409785126;

    static readonly WorldLocal<AsyncCompletedWaiter?> _mapDoneWaiter = new();

    readonly TimerValueRef _updateLocTimer = new();
    readonly AsyncCompletedWaiter _webViewInited = new(1), _pageLoadDone = new(1), _createMapDone = new(1);

    [Stored] public WebView ViewPrefab;

    /// <summary>Signalled when the page has created its map; the scene's loading screen waits for it.</summary>
    public static AsyncCompletedWaiter MapDoneWaiter => _mapDoneWaiter.Value ??= new(1);

    static Map Map => Player.Current.Map;

    MapCfg Cfg => Helper.getCfg<MapCfg>(AssetRoot);

    protected override void OnWake()
    {
        ViewPrefab.CreatePage = (name, parent) => name.LoadGameObject(AssetRoot).Copy(parent).Get<WebViewPage>()
            ?? throw new ArgumentException($"{name} is no page");
        ViewPrefab.Initialized.Add(_webViewInited.Signal);
        ViewPrefab.Initialize();
        if (Player.Instance is not null) Open();
    }

    async void Open()
    {
        var position = await Logic.Location.GetLngLat().While(this);
        var map = new CreateMap(position, Player.Current.Persistent.MapZoomLevel, Cfg.FightRange, Logic.LoginInfo.UpdateUrl);
        await CreateMap(map).While(this);
        // The first position is reported at once: distances and prices depend on it.
        ReqUpdateLocation();
        this.AddTimer(Cfg.UpdatePosInterval, ReqUpdateLocation, cycle: true, valueRef: _updateLocTimer);
        SetMonsters();
        ShowTraveller();
    }

    async CoroutineTask CreateMap(CreateMap map)
    {
        string html = WebMapHtml.LoadTextAsset(AssetRoot);
        await _webViewInited;
        ViewPrefab.MessageEmitted.Add(OnMessage);
        ViewPrefab.LoadHtml(html);
        await _pageLoadDone;
        Post(map);
        await _createMapDone;
    }

    void Post(IMessage message) => ViewPrefab.PostMessage(message.ToJson());

    void OnMessage(string text)
    {
        switch (Read(text))
        {
            case PageLoadDone:
                _pageLoadDone.Signal();
                break;
            case CreateMapDone:
                _createMapDone.Signal();
                MapDoneWaiter.Signal();
                break;
            case OnTargetClick click:
                AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_tap");
                MapManager.Instance?.BeginFight(click.Id);
                break;
            case ReqConfirmRoam request:
                AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_tap");
                MapManager.Instance?.MapRoamPanel.RepConfirmRoam(request.Id, request.Distance);
                break;
        }
    }

    static IJ2CMessageType? Read(string text)
    {
        try
        {
            return JsonRecords.Read<IJ2CMessageType>(text);
        }
        catch (System.Text.Json.JsonException e)
        {
            Log.Warning($"The map page sent a message that can't be read: {e.Message}");
            return null;
        }
    }

    /// <summary>Clicks on the page, at a point from 0,0 (the upper left corner) to 1,1.</summary>
    public void OnClick(Vector2 point) => ViewPrefab.Click(point);

    /// <summary>Drags the map by so many screen pixels, y down.</summary>
    public void ReqMoveView(float x, float y) => Post(new MoveView(new(x, y)));
    public void ReqResetFocus(LngLat position) => Post(new ModifyFocus(position));

    public void ModifyRoam(int monsterId)
    {
        Post(new ModifyRoam(monsterId));
        ShowTraveller();
    }

    public void CancelRoam() => Post(new ModifyRoam(0));
    public void ReqSetZoom(int zoom) => Post(new SetZoom(zoom));
    public void UpdateLngLat(LngLat position) => Post(new RefreshLocation(position));

    /// <summary>Shows the monsters of the model.</summary>
    public void SetMonsters()
    {
        var (info, monsters) = (Map.Info!, Helper.getCfg<MonsterCfgs>(AssetRoot));
        Post(new SetMonsters([.. info.Targets.Select(target =>
        {
            var monster = monsters[target.Id]!;
            return new Target(target, monster.Icon, monster.Level, target.Id == info.CurrentTarget);
        })]));
    }

    /// <summary>Removes the monsters from the page; the model keeps them.</summary>
    public void HideMonsters() => Post(new SetMonsters([]));

    /// <summary>Shows the leading fighter on the way to the trip's monster; does nothing without a trip.</summary>
    public void ShowTraveller()
    {
        var info = Map.Info!;
        if (info.TripTarget is not { } target || Map.GetFighter((int)FighterPos.Centre) is not { } dragon) return;
        int left = Math.Max(info.RoamTimeStamp - Gate.ServerTime, 0);
        double distance = MapDistance.Between(new(info.Longitude, info.Latitude), new(target.Longitude, target.Latitude));
        int seconds = Math.Max(Cfg.GetRoamTime((float)distance), left);
        Post(new SetTraveller(Cfg.GetTripDragon(dragon.Cfg), dragon.Cfg.Image, seconds, left));
    }

    /// <summary>Reports the player's position to the server and the page; does nothing while the location service is off.</summary>
    public async void ReqUpdateLocation()
    {
        if (!Logic.Location.IsRunning) return;
        var position = await Logic.Location.GetLngLat().While(this);
        if (Player.Instance is null) return;
        Map.UpdateLocationReq(position);
        UpdateLngLat(position);
    }

    /// <summary>Picks a place around another, in a random direction and at most so many metres away.</summary>
    public static LngLat RandomLatLng(LngLat origin, float maxRadius, RandomSource random) =>
        PlaceAt(origin, random.Range(0, 360), random.Range(0, maxRadius));

    /// <param name="angle">Degrees: 0 is east, 90 north.</param>
    /// <param name="distance">Metres.</param>
    public static LngLat PlaceAt(LngLat origin, int angle, float distance)
    {
        var (sin, cos) = Math.SinCos(double.DegreesToRadians(angle));
        double longitude = origin.x + cos * distance / (Math.Cos(double.DegreesToRadians(origin.y)) * MetresPerDegree);
        double latitude = origin.y + sin * distance / MetresPerDegree;
        // Across the date line.
        longitude = longitude > 180 ? longitude - 360 : longitude < -180 ? longitude + 360 : longitude;
        return new((float)longitude, (float)latitude);
    }

    protected override void OnDestroy()
    {
        _updateLocTimer.Stop();
        _mapDoneWaiter.Value = null;
    }
}
