/*
 * Checks that the references between the diary's tables lead somewhere. Check goes through
 * chapters, starting actors, tasks, actors and areas in turn, and its local function Actor tests
 * the actor ids from all of them.
 */
namespace Kelvarin.Rules;

sealed class DiaryChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (diaries, actors, areas, tasks) =
            (tables.Get<DiaryCfgs>(), tables.Get<DiaryActorCfgs>(), tables.Get<DiaryAreaCfgs>(), tables.Get<DiaryTaskCfgs>());
        foreach (var chapter in diaries.Table.SelectMany(diary => diary._chapters))
        {
            // The id must be the place plus one: the third point, at i = 2, needs id 3.
            for (int i = 0; i < chapter.Transports.Length; i++)
                faults.Require(chapter.Transports[i].Id == i + 1, chapter.Transports[i],
                    $"id {chapter.Transports[i].Id} stands where {i + 1} belongs: ids follow each other without gaps");
            foreach (var actor in chapter.Actors) Actor(actor, actor.NpcId);
            foreach (var point in chapter.Transports) foreach (int id in point.Disappears) Actor(point, id);
        }
        foreach (int id in diaries.InitActors) Actor(diaries, id);
        foreach (var task in tasks.Table)
        {
            // 0 means that no task follows. Any other number must find a row, and the indexer
            // gives null for numbers below 1 or beyond the table.
            faults.Require(task.NextId == 0 || tasks[task.NextId] is not null, task, $"there is no task {task.NextId}");
            foreach (int id in task.Actives.Concat(task.Disappears)) Actor(task, id);
        }
        foreach (var npc in actors.Table)
            faults.Require(npc.PreTaskId == 0 || tasks[npc.PreTaskId] is not null, npc, $"there is no task {npc.PreTaskId}");
        // FindByName returns the first match, so a later area of the same name can't be found.
        // Each shared name gives one report, on its last area.
        foreach (var twins in areas.Table.GroupBy(area => area.Name).Where(group => group.Count() > 1))
            faults.Add(twins.Last(), $"\"{twins.Key}\" is the name of two areas: areas are found by name");

        // Here 0 is no exception: ids start at 1, so actor 0 is reported as missing.
        void Actor(object row, int id) => faults.Require(actors[id] is not null, row, $"there is no actor {id}");
    }
}
