using Kelvarin.Content;
using Kelvarin.Engine;

if (args is [var folder, "art", .. var rest]) return ContactSheet.Run(new ContentFolder(folder), rest);
var workspace = new Workspace(new ContentFolder(args[0]));
foreach (var asset in workspace.Assets.All.OrderBy(a => a.Key))
{
    try
    {
        Console.WriteLine($"{asset.Key} {asset.Compile().Length}");
    }
    catch (ContentException e)
    {
        workspace.Problems.Add(e.Problem.Place, e.Problem.Message);
    }
}
foreach (var problem in workspace.Problems.All) Console.WriteLine(problem);
return workspace.Problems.IsEmpty ? 0 : 1;
