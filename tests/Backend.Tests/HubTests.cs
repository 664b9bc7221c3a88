using Dapper;
using Microsoft.Data.Sqlite;

namespace Norvel.Tests;

public sealed class HubTests : IAsyncLifetime
{
    const string Reports = "POST /v2/students/1002/achievements", Pet = "POST /v2/students/1002/tumbo";
    readonly TestBackend backend = new();
    string token = "";

    public async ValueTask InitializeAsync()
    {
        await backend.InitializeAsync();
        token = await backend.SignIn();
    }

    public ValueTask DisposeAsync() => backend.DisposeAsync();

    async Task<int> Count(string inName, string? inToken = null) =>
        (await backend.Send("GET /v3/students/1002/achievements", inToken ?? token)).Data.GetProperty(inName).GetInt32();

    [Fact]
    public async Task TimeIsARunningSumUntilTheRecordIsReplaced()
    {
        var before = await Count("totalTime");
        await backend.Form(Reports, token, "timeIncrement", "10");
        await backend.Form(Reports, token, "timeIncrement", "25");
        Assert.Equal(before + 25, await Count("totalTime"));
        await backend.Form(Reports, token, "timeIncrement", "10");
        Assert.Equal(before + 35, await Count("totalTime"));
    }

    [Fact]
    public async Task PendingGainsSentTwiceCountOnce()
    {
        var cakes = await Count("cakes");
        string[] pending = ["addedTime", "60", "longestSessionTime", "9000", "finishedChapters", "2", "cakes", "3"];
        await backend.Form(Reports, token, pending);
        var again = (await backend.Form(Reports, token, pending)).Json;
        Assert.Equal((cakes + 3, 9000, 2), (again.Int("cakes"), again.Int("longestSessionTime"), again.Int("finishedChapters")));
        await backend.Form(Reports, token, "cakes", "0");
        Assert.Equal(cakes + 6, (await backend.Form(Reports, token, pending)).Json.Int("cakes"));
    }

    /// <summary>The pupil's screen and others ask for the counters in between, and the pet shows what was earned.</summary>
    [Fact]
    public async Task UnderOneNumberOnlyWhatIsNewCounts()
    {
        var (cakes, coins, time) = (await Count("cakes"), await Count("coins"), await Count("totalTime"));
        await backend.Form(Reports, token, "cakes", "3", "report", "a");
        await backend.Form(Pet, token, "cakes", $"{cakes + 3}");
        Assert.Equal(cakes + 3, (await backend.Form(Reports, token, "cakes", "3", "report", "a")).Json.Int("cakes"));
        await backend.Form(Reports, token, "cakes", "1", "report", "b");
        await backend.Form(Reports, token, "addedTime", "60", "cakes", "5", "coins", "2", "report", "a");
        await Count("cakes");
        await backend.Form(Reports, token, "addedTime", "70", "cakes", "5", "coins", "2", "report", "a");
        Assert.Equal((cakes + 6, coins + 2, time + 70), (await Count("cakes"), await Count("coins"), await Count("totalTime")));
    }

    /// <summary>The child is open on two devices: what one earns stays, whatever the other shows, and each one's time counts once.</summary>
    [Fact]
    public async Task TwoDevicesTakeNothingFromEachOther()
    {
        var other = await backend.SignInAnother();
        var (coins, cakes, time) = (await Count("coins"), await Count("cakes"), await Count("totalTime", other));
        await backend.Form(Reports, token, "coins", "50", "timeIncrement", "300");
        Assert.Equal(coins, (await backend.Form(Pet, other, "coins", $"{coins}", "cakes", $"{cakes - 1}")).Json.Int("coins"));
        await backend.Form(Reports, other, "timeIncrement", "100", "cakes", "4");
        await backend.Form(Reports, token, "timeIncrement", "500");
        await backend.Form(Reports, other, "timeIncrement", "200");
        await backend.Form(Pet, token, "coins", $"{coins + 45}", "cakes", $"{cakes}");
        Assert.Equal((coins + 45, cakes + 3, time + 700), (await Count("coins", other), await Count("cakes"), await Count("totalTime")));
    }

    /// <summary>The same device goes on under a new token: it shows old counts, and its sum of seconds goes on as well.</summary>
    [Fact]
    public async Task ASignInInBetweenTakesNothingAndCountsNothingTwice()
    {
        var (cakes, coins, time) = (await Count("cakes"), await Count("coins"), await Count("totalTime"));
        await backend.Form(Reports, token, "timeIncrement", "60", "newTime", "60", "report", "a");
        await backend.Form(Reports, await backend.SignInAnother(), "cakes", "5", "coins", "50");
        var next = await backend.SignInAnother();
        await backend.Form(Reports, next, "timeIncrement", "70", "newTime", "10", "cakes", "2", "report", "b");
        await backend.Form(Pet, next, "cakes", $"{cakes + 2}", "coins", $"{coins}");
        // From then on less is less.
        await backend.Form(Pet, next, "cakes", $"{cakes + 1}", "coins", $"{coins}");
        Assert.Equal((cakes + 6, coins + 50, time + 70), (await Count("cakes"), await Count("coins"), await Count("totalTime")));
    }

    /// <summary>The pet's upload left first and came last; so did the report, of which the next start has brought everything.</summary>
    [Fact]
    public async Task WhatWasLongOnItsWayChangesNothingAnyMore()
    {
        var (cakes, time) = (await Count("cakes"), await Count("totalTime"));
        await backend.Form(Reports, await backend.SignInAnother(), "cakes", "5");
        async Task Send(string inRequest, int inOrder, params string[] inForm) => Assert.Equal(200, (await backend.Send(inRequest, token, "", inOrder, inForm)).Code);
        await Send(Reports, 12, "addedTime", "60", "cakes", "1", "report", "a");
        await Send("GET /v3/students/1002/achievements", 13);
        await Send(Reports, 10, "timeIncrement", "60", "newTime", "60", "cakes", "1", "report", "a");
        await Send(Pet, 11, "cakes", $"{cakes}");
        Assert.Equal((cakes + 6, time + 60), (await Count("cakes"), await Count("totalTime")));
        await Send(Pet, 14, "cakes", $"{cakes + 4}");
        Assert.Equal(cakes + 4, await Count("cakes"));
    }

    /// <summary>Uploads of the pet are late, repeated and under a new token; a reward comes in between. The counts say what they know of.</summary>
    [Fact]
    public async Task WhatWasEatenIsTakenOffOnce()
    {
        var cakes = await Count("cakes");
        Task<Answer> Eat(string inToken, int inSum, int inOrder) => backend.Send(Pet, inToken, "", inOrder, "cakes", "0", "spending", "a", "spentDonuts", "0", "spentCakes", $"{inSum}");
        await Eat(token, 2, 20);
        await backend.Form("POST /v2/students/1002/reward/11/collect", token);
        foreach (var (sum, order) in new[] { (3, 22), (2, 20), (1, 10), (3, 22) })
            await Eat(token, sum, order);
        var told = (await backend.Send("GET /v3/students/1002/achievements", token)).Data;
        Assert.Equal((cakes - 3, "a", 3), (told.Int("cakes"), told.Text("spending"), told.Int("spentCakes")));
        var next = await backend.SignInAnother();
        Assert.Equal("", (await backend.Send("GET /v3/students/1002/achievements", next)).Data.Text("spending"));
        await Eat(next, 4, 30);
        Assert.Equal(cakes - 4, await Count("cakes", next));
    }

    [Fact]
    public async Task ThePetKeepsItsMoodBetweenVisits()
    {
        var pet = (await backend.Send("GET /v3/students/1002/tumbo?happiness=50.5&energy140", token)).Data;
        Assert.Equal((50.5, 100.0, 3), (pet.GetProperty("happiness").GetDouble(), pet.GetProperty("energy").GetDouble(), pet.Int("id")));
        pet = (await backend.Send("GET /v3/students/1002/tumbo?happiness=-1&energy-1", token)).Data;
        Assert.Equal(50.5, pet.GetProperty("happiness").GetDouble());
        // Another device has heard of it before that: what it has kept is older.
        pet = (await backend.Send("GET /v3/students/1002/tumbo?happiness=90&energy90&moodBefore=3%2080%2080", token)).Data;
        Assert.Equal(50.5, pet.GetProperty("happiness").GetDouble());
    }

    [Fact]
    public async Task TheHubIsFullOfRealAnswers()
    {
        var rewards = (await backend.Send("GET /v2/students/1002/reward-categories", token, "fr")).Json[0];
        Assert.Equal("Assiduité", rewards.Text("title"));
        Assert.Equal((1, 2), (rewards.Int("finishedAchievements"), rewards.Int("allAchievements")));
        var first = rewards.GetProperty("rewards")[0];
        Assert.True(first.Flag("isUnlocked") && !first.Flag("isCollected"));

        var competitions = (await backend.Send("GET /v2/students/1002/competitions", token)).Json;
        Assert.Equal("Spring", competitions.GetProperty("previousCompetitions")[0].Text("displayedTitle"));
        var current = competitions.GetProperty("currentCompetition");
        var own = competitions.GetProperty("currentCompetitionData");
        Assert.Equal((7, 0), (current.Int("id"), competitions.GetProperty("nextCompetition").Int("id")));
        Assert.Equal(own.ToString(), current.List("winners").Single(result => result.Int("studentId") == 1002).ToString());
        // Other families' children go by their first names.
        await backend.Form("POST /v3/students/1007/scores", await backend.SignIn(TestBackend.Other), "scores[0]", """{"exerciseId":601,"stars":3,"isDone":true}""");
        var names = (await backend.Send("GET /v2/students/1002/competitions", token)).Json.GetProperty("currentCompetition").List("winners").Select(result => result.Text("studentName")).ToList();
        Assert.True(names.Contains("Omar") && names.Contains("Adam Haddad"), string.Join(", ", names));
        var points = current.List("winners").Select(result => result.Int("score")).ToList();
        Assert.Equal(points.OrderDescending(), points);

        var news = (await backend.Send("GET /v2/students/1002/in-app-notifications", token)).Json;
        Assert.Equal([2, 1], news.EnumerateArray().Select(notification => notification.Int("id")));
        // A gift is booked by the device that saw it first.
        foreach (var (device, isFirst) in new[] { (token, true), (await backend.SignInAnother(), false), (token, true) })
            Assert.Equal(isFirst, (await backend.Form("POST /v2/students/1002/in-app-notifications/1/seen", device)).Json.Flag("first"));
        var avatars = (await backend.Send("GET /v2/icons/avatars/1002", token)).Json.List("icons").ToList();
        Assert.Equal([true, true, false], avatars.Select(avatar => avatar.Flag("isUnlocked")));
    }

    [Fact]
    public async Task GainsShownByThePetAreNotBookedTwice()
    {
        var cakes = await Count("cakes");
        // Two cakes won and shown, then reported; one eaten.
        Assert.Equal(cakes + 2, (await backend.Form(Pet, token, "cakes", $"{cakes + 2}", "happiness", "80", "energy", "80")).Json.Int("cakes"));
        Assert.Equal(cakes + 2, (await backend.Form(Reports, token, "cakes", "2")).Json.Int("cakes"));
        Assert.Equal(cakes + 1, (await backend.Form(Pet, token, "cakes", $"{cakes + 1}")).Json.Int("cakes"));
        Assert.Equal(cakes + 1, await Count("cakes"));
    }

    [Fact]
    public async Task RewardsPayOnce()
    {
        var (coins, donuts) = (await Count("coins"), await Count("donuts"));
        var collected = (await backend.Form("POST /v2/students/1002/reward/11/collect", token)).Json;
        Assert.Equal((200, coins + 10), (collected.Int("status"), collected.GetProperty("achievement").Int("coins")));
        var both = (await backend.Form("POST /v2/students/1002/reward/collect", token, "rewardsId[0]", "11", "rewardsId[1]", "12", "rewardsId[2]", "999")).Json.GetProperty("achievement");
        Assert.Equal((coins + 10, donuts + 5), (both.Int("coins"), both.Int("donuts")));

        Assert.Equal(409, (await backend.Form("PUT /v2/userAccomplishments", token, "coins", "5")).Code);
        await backend.Form("POST /v2/auth/student/1002/track", token);
        Assert.Equal(coins + 15, (await backend.Form("PUT /v2/userAccomplishments", token, "coins", "5")).Json.Int("coins"));
    }

    [Fact]
    public async Task ThePetBuysAndWears()
    {
        var coins = await Count("coins");
        Assert.Equal(409, (await backend.Form("POST /v2/students/1002/tumbo-item/72/attach", token)).Code);
        foreach (var (item, worn) in new[] { (71, new[] { 71 }), (71, [71]), (73, [71, 73]), (74, [74]) })
        {
            Assert.Equal(200, (await backend.Form($"POST /v2/students/1002/tumbo-item/{item}/attach", token)).Code);
            Assert.Equal(worn, await Worn());
        }
        Assert.Equal(coins - 30, await Count("coins"));

        Assert.Equal(200, (await Wear(73, 71)).Code);
        Assert.Equal([73, 71], await Worn());
        Assert.Equal((422, 422), ((await Wear(71, 74)).Code, (await Wear(72)).Code));
        Assert.Equal([73, 71], await Worn());
        // A hat that was put on on another device meets an outfit: the newer one stays. What was meant for another pet does nothing.
        Assert.Equal(200, (await Wear(74)).Code);
        var other = await backend.SignInAnother();
        foreach (var (pet, age, worn) in new[] { ("3", "60", 74), ("4", "0", 74), ("3", "0", 71) })
        {
            await backend.Form("POST /v2/students/1002/tumbo/items/equip", other, "selectedItems[0]", "71", "pet", pet, "age[0]", age, "age[2]", age);
            Assert.Equal([worn], await Worn());
        }

        Assert.Equal(4, (await backend.Form("POST /v2/students/1002/tumbo/4", token)).Json.GetProperty("tumbo").Int("id"));
        Assert.Empty(await Worn());
        Assert.Equal(422, (await backend.Form("POST /v2/students/1002/tumbo/7", token)).Code);

        Task<Answer> Wear(params int[] inItems) => backend.Form("POST /v2/students/1002/tumbo/items/equip", token, [.. inItems.SelectMany((item, i) => new[] { $"selectedItems[{i}]", $"{item}" })]);
        async Task<List<int>> Worn() => [.. (await backend.Send("GET /v3/students/1002/tumbo?happiness=-1&energy-1", token)).Data.List("equippedItems").Select(item => item.Int("id"))];
    }

    [Fact]
    public async Task OfManyInAContestTheFirstAndThoseAroundThePupilAreSent()
    {
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
        {
            database.Open();
            database.Execute("""
                CREATE TEMP TABLE other AS SELECT * FROM users WHERE id = 1007;
                DELETE FROM contestStars;
                INSERT INTO contestStars VALUES (7, 1002, 1, 150)
                """);
            database.Execute("UPDATE other SET id = 5000 + @stars; INSERT INTO users SELECT * FROM other; INSERT INTO contestStars VALUES (7, 5000 + @stars, 1, @stars)",
                Enumerable.Range(1, 300).Select(stars => new { stars }));
        }
        foreach (var path in new[] { "", "/7" })
        {
            var contests = (await backend.Send("GET /v2/students/1002/competitions" + path, token)).Json;
            var (own, winners) = (contests.GetProperty("currentCompetitionData"), contests.GetProperty("currentCompetition").List("winners").ToList());
            Assert.Equal([.. Enumerable.Range(1, 100), 149, 150, 151, 152, 153], winners.Select(result => result.Int("studentRank")));
            Assert.Equal($"{own}", $"{winners[^3]}");
            Assert.Equal((1500, "Adam Haddad"), (own.Int("score"), own.Text("studentName")));
        }
    }

    [Fact]
    public async Task LogsAreKeptOnceAndNeverUnderAStrangersName()
    {
        string[] logs = ["logs[0]", """{"message":"one"}""", "logs[1]", "no record", "logs[2]", """{"message":"two"}""", "studentId", "1002"];
        foreach (var sender in new[] { token, token, await backend.SignIn(TestBackend.Other), "" })
            Assert.Equal(200, (await backend.Form("POST /v2/logs/store", sender, logs)).Code);
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Mode=ReadOnly;Pooling=False");
        Assert.Equal([(1001, 1002), (1001, 1002), (1006, 0), (1006, 0), (0, 0), (0, 0)], database.Query<(int, int)>("SELECT userId, studentId FROM logs ORDER BY id"));
        // Anybody may send them, so there is an end to it.
        for (var i = 0; i < 5; i++)
            await backend.Form("POST /v2/logs/store", "", [.. Enumerable.Range(0, 500).SelectMany(n => new[] { $"logs[{n}]", $$"""{"message":"{{i}} {{n}}"}""" })]);
        Assert.Equal(2000, database.ExecuteScalar<int>("SELECT count(*) FROM logs WHERE userId = 0"));
    }
}
