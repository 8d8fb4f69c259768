/*
 * Pins down the text exchanged with web services and the map page: addresses built by URL, JSON
 * read by JsonRecords.Read, and map commands written by ToJson. The tests share no state and
 * compare with literal text or values, so escaping, property order and number format are all part
 * of what they hold fixed. Reading is checked from both sides: unknown properties are passed over,
 * while malformed or incomplete input must end in a JsonException.
 */
using System.Globalization;
using System.Text.Json;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Tests;

public class WebTests
{
    [Fact]
    public void Addresses_keep_their_shape_whatever_is_put_into_them()
    {
        const string Base = "http://127.0.0.1:80";
        Assert.Equal(Base + "/update/dynamic/get_version", URL.VersionCheck(Base));
        Assert.Equal(Base + "/update/static/get_update/12/3", URL.UpdateInfo(Base, 12, 3));
        Assert.Equal(Base + "/update/static/log/7", URL.UpdateLog(Base, 7));
        Assert.Equal(Base + "/update/static/file/12/cfg.a%20b", URL.Download(Base, 12, "cfg.a b"));
        // Values are escaped one by one before they join the path. The slash and question mark in
        // "a/b?" become %2F and %3F, so they can't open a new segment or a query; "d-_9" passes
        // unchanged, and 龙 becomes its three UTF-8 bytes.
        Assert.Equal(Base + "/tolvane/create/a%2Fb%3F/d-_9/%E9%BE%99/1", URL.CreateAccount(Base, "a/b?", "d-_9", "龙", "1"));
        Assert.Equal(Base + "/tolvane/login/ann/1700000000/s-_/0", URL.LoginAccount(Base, "ann", 1700000000, "s-_", 0));
        Assert.Equal("", URL.ConstructQueryString([]));
        // The & inside the value turns into %26, which keeps it apart from the bare & that
        // separates the two pairs.
        Assert.Equal("no=1%262&type=auto", URL.ConstructQueryString([new("no", "1&2"), new("type", "auto")]));
    }

    [Fact]
    public void Unions_are_read_by_position()
    {
        Assert.Equal(LoginFailedReason.PasswordError,
            Assert.IsType<LoginFailed>(Read<ILoginState>("""{"x":"LoginFailed","y":2}""")).Reason);
        Assert.Equal("夜间维护", Assert.IsType<LoginClosed>(Read<ILoginState>("""{"x":"LoginClosed","y":"夜间维护"}""")).Reason);
        // The first property names the type by its value, whatever its own name ("k" here, "x"
        // above). The members of LoginSuccess are then matched by name, so Server may come first,
        // and the unknown "New" and "More" are skipped with their nested content.
        var success = Assert.IsType<LoginSuccess>(Read<ILoginState>(
            """{"k":"LoginSuccess","Server":{"Port":9,"New":[1],"Host":"h","GameId":3},"Token":"t","Time":5,"More":{"a":[]}}"""));
        Assert.Equal((5, "t", 3, "h", 9), (success.Time, success.Token, success.Server!.GameId, success.Server.Host, success.Server.Port));
        Assert.IsType<CreateSuccess>(Read<ICreateState>("""{"x":"CreateSuccess"}"""));
        Assert.Equal(CreateFailedReason.InvalidIdInfo,
            Assert.IsType<CreateFailed>(Read<ICreateState>("""{"x":"CreateFailed","r":3}""")).Reason);
        // The type name need not be in the first property here: SV is found behind "a", while SC
        // below is the first value.
        Assert.Equal(5, Assert.IsType<ServerVersion>(Read<IServerState>("""{"a":"other","b":"SV","c":5}""")).Version);
        Assert.Equal("n", Assert.IsType<ServerClosed>(Read<IServerState>("""{"b":"SC","c":"n","d":1}""")).Content);
        Assert.Equal(12, Assert.IsType<OnTargetClick>(Read<IJ2CMessageType>("""{"type":"OnTargetClick","id":12}""")).Id);
        var roam = Assert.IsType<ReqConfirmRoam>(Read<IJ2CMessageType>("""{"type":"ReqConfirmRoam","id":12,"distance":853.4}"""));
        Assert.Equal((12, 853.4f), (roam.Id, roam.Distance));
        // An object in which no type name is found gives null instead of an exception.
        Assert.Null(Read<ILoginState>("{}"));
        Assert.Null(Read<IServerState>("""{"a":"other"}"""));

        // Covers wrong root kinds, cut-off text, a type name that isn't a string, a missing or
        // mistyped member and invalid literals. LoginSuccess without Server fails too, so its
        // members are required.
        foreach (string bad in new[] { "[]", "5", "{", """{"x":1}""", """{"x":null}""", """{"x":"LoginFailed"}""",
                     """{"x":"LoginFailed","y":"2"}""",
                     """{"x":"LoginSuccess","Time":1,"Token":"secret"}""",
                     """{"x":"LoginSuccess","Token":"secret","Time":[],"Server":{}}""",
                     """{"x":"LoginSuccess","Time":nil,"Token":"secret"}""", """{"x":"LoginSuccess","Token":tsecret}""" })
        {
            var error = Assert.Throws<JsonException>(() => Read<ILoginState>(bad));
            // ToString includes inner exceptions, so a token quoted at a deeper level would also
            // be caught.
            Assert.DoesNotContain("secret", error.ToString());
        }

        static T? Read<T>(string text) => JsonRecords.Read<T>(text);
    }

    [Fact]
    public void Records_skip_what_they_do_not_know()
    {
        var weather = JsonRecords.Read<WeatherQueryReply>("""
            {"rc":{"c":0},"code":0,"data":{"city":{"CityName":"x","name":"A","secondaryname":"B"},"condition":{"temp":"7","condition":"晴"}}}
            """u8)!;
        // CityName is derived: "secondaryname" (B) wins over "name" (A), and the JSON's own
        // "CityName" (x) is ignored. Without a secondary name it falls back to Name, as the check
        // on CityInfo below shows.
        Assert.Equal(("B", "晴", "7"), (weather.Data!.City!.CityName, weather.Data.Condition!.Condition, weather.Data.Condition.Temp));
        Assert.Null(JsonRecords.Read<WeatherQueryReply>("""{"code":1}""")!.Data);
        Assert.Equal("A", new QueryData.CityInfo { Name = "A" }.CityName);
        var reward = JsonRecords.Read<CompoundRewardWrapper[]>("""[{"RTValue":8,"Args":[3],"Amount":1}]""")!.Single();
        Assert.Equal((NetMsg.Player.RewardType.Head, 3, 1), (reward.Type, reward.Args![0], reward.Amount));
        Assert.Equal(9, JsonRecords.Read<UpdateInfo>("""{"Items":[{"Name":"a","Version":9,"Size":1}]}""")!.Items!.Single().Version);
    }

    [Fact]
    public void Map_commands_are_the_same_in_every_culture()
    {
        // German writes a decimal comma, so formatting by the current culture would turn 120.5
        // into 120,5 and break the JSON.
        CultureInfo.CurrentCulture = new("de-DE");
        Assert.Equal("""{"type":"modifyPos","args":{"x":120.5,"y":30.25}}""", Text(new RefreshLocation(new(120.5f, 30.25f))));
        Assert.Equal("""{"type":"setZoom","args":{"zoom":15}}""", Text(new SetZoom(15)));
        Assert.Equal("""{"type":"createMap","args":{"pos":{"x":1.5,"y":2},"zoom":3,"fightRange":4,"assetRoot":"r"}}""",
            Text(new CreateMap(new(1.5f, 2), 3, 4, "r")));
        // The target's coordinates 2 and 3 move into a nested "pos", and the reward is written as
        // its number, not its name.
        Assert.Equal(
            """{"type":"setMonsters","args":{"monsters":"""
                + """[{"id":1,"pos":{"x":2,"y":3},"icon":"i","level":4,"reward":3,"isSelected":true}]}}""",
            Text(new SetMonsters([new(new NetMsg.Map.TargetInfo(1, 2, 3, NetMsg.Map.TargetReward.Egg), "i", 4, true)])));

        static string Text(IMessage message) => message.ToJson();
    }
}
