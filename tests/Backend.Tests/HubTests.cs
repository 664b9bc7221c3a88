/*
 * Sends requests to a test back-end as a device signed in for pupil 1002 and checks the answers
 * about counters, the pet, rewards, contests and logs. xUnit creates an instance for each test,
 * and InitializeAsync must start the back-end before it can sign in; the tests then use that token
 * or sign in again to act as another device. Counters are read first and compared as differences,
 * so the starting amounts don't matter. Two tests also open the back-end's SQLite file, to fill a
 * large contest and to read the stored logs.
 */
using Dapper;
using Microsoft.Data.Sqlite;

namespace Norvel.Tests;

public sealed class HubTests : IAsyncLifetime
{
    readonly TestBackend backend = new();
    /// <summary>
    /// Empty until InitializeAsync has signed in. Later sign-ins in a test don't replace it.
    /// </summary>
    string token = "";

    public async ValueTask InitializeAsync()
    {
        await backend.InitializeAsync();
        token = await backend.SignIn();
    }

    public ValueTask DisposeAsync() => backend.DisposeAsync();

    /// <summary>
    /// Reads one counter from a fresh response, so it shows what the server holds at that moment.
    /// Without inToken it asks with the token of the first sign-in.
    /// </summary>
    async Task<int> Count(string inName, string? inToken = null) =>
        (await backend.Send("GET /v3/students/1002/achievements", inToken ?? token)).Data.GetProperty(inName).GetInt32();

    /// <summary>The device missed the response and sends the gain again, in one case after a new sign-in.</summary>
    [Fact]
    public async Task AGainThatComesAgainCountsOnce()
    {
        var (cakes, coins, time) = (await Count("cakes"), await Count("coins"), await Count("totalTime"));
        // Four reports carry only two different numbers, "a" and "b", so two of them count: 2 * 3
        // cakes, 2 * 2 coins and 2 * 60 seconds. The last one shows that "a" stays known under
        // another token.
        foreach (var (device, number) in new[] { (token, "a"), (token, "a"), (token, "b"), (await backend.SignInAnother(), "a") })
            await backend.Earn(device, inCakes: 3, inCoins: 2, inSeconds: 60, number);
        Assert.Equal((cakes + 6, coins + 4, time + 120), (await Count("cakes"), await Count("coins"), await Count("totalTime")));
    }

    /// <summary>
    /// Reports of what the pet has eaten arrive late, repeatedly and with a new token, and a reward is collected in between. The response
    /// says how much of this the counters include.
    /// </summary>
    [Fact]
    public async Task WhatWasEatenIsTakenOffOnce()
    {
        var (donuts, cakes) = (await Count("donuts"), await Count("cakes"));
        // Reports a running total under the name "a", not an increase. Donuts and cakes get the
        // same sum.
        Task<Answer> Eat(string inToken, int inSum) => backend.Form("POST /v2/students/1002/tumbo", inToken, "spending", "a", "spentDonuts", $"{inSum}", "spentCakes", $"{inSum}");
        await Eat(token, 2);
        await backend.Form("POST /v2/students/1002/reward/11/collect", token);
        // After 2, the totals 3, 2, 3 and 1 arrive. Only the step from 2 to 3 takes anything off,
        // because a total that isn't above the highest one so far is late or repeated. In the end
        // 3 are gone, not 11.
        foreach (var sum in new[] { 3, 2, 3, 1 })
            await Eat(token, sum);
        var told = (await backend.Send("GET /v3/students/1002/achievements", token)).Data;
        Assert.Equal((donuts - 3, cakes - 3, "a", 3, 3), (told.Int("donuts"), told.Int("cakes"), told.Text("spending"), told.Int("spentDonuts"), told.Int("spentCakes")));
        var next = await backend.SignInAnother();
        // The new sign-in hasn't reported anything yet, so its response names no spending.
        Assert.Equal("", (await backend.Send("GET /v3/students/1002/achievements", next)).Data.Text("spending"));
        // The name "a" continues across sign-ins: a total of 4 after 3 takes off one more, so the
        // counters end at 4 below the start instead of 7.
        await Eat(next, 4);
        Assert.Equal((donuts - 4, cakes - 4), (await Count("donuts", next), await Count("cakes", next)));
    }

    [Fact]
    public async Task ThePetKeepsItsMoodBetweenVisits()
    {
        var pet = (await backend.Send("GET /v3/students/1002/tumbo?happiness=50.5&energy140", token)).Data;
        Assert.Equal((50.5, 100.0, 3), (pet.GetProperty("happiness").GetDouble(), pet.GetProperty("energy").GetDouble(), pet.Int("id")));
        // A mood of -1 leaves the stored one as it is, so this request only reads. Worn relies on
        // the same values.
        pet = (await backend.Send("GET /v3/students/1002/tumbo?happiness=-1&energy-1", token)).Data;
        Assert.Equal(50.5, pet.GetProperty("happiness").GetDouble());
        // This device received the mood before it was changed elsewhere, so the mood that it sends is outdated.
        pet = (await backend.Send("GET /v3/students/1002/tumbo?happiness=90&energy90&moodBefore=3%2080%2080", token)).Data;
        // Decoded, moodBefore is "3 80 80". The stored happiness is 50.5 and not 80, so the 90 is
        // ignored.
        Assert.Equal(50.5, pet.GetProperty("happiness").GetDouble());
    }

    [Fact]
    public async Task TheHubGetsItsRewardsAndContests()
    {
        // A category isn't sent if the year has too few chapters or stars for all its rewards.
        var rewards = (await backend.Send("GET /v2/students/1002/reward-categories", token, "fr")).Json.EnumerateArray().Single();
        Assert.Equal("Assiduité", rewards.Text("title"));
        Assert.Equal((1, 2), (rewards.Int("finishedAchievements"), rewards.Int("allAchievements")));
        var first = rewards.GetProperty("rewards")[0];
        Assert.True(first.Flag("isUnlocked") && !first.Flag("isCollected"));

        var competitions = (await backend.Send("GET /v2/students/1002/competitions", token)).Json;
        Assert.Equal("Spring", competitions.GetProperty("previousCompetitions")[0].Text("displayedTitle"));
        var current = competitions.GetProperty("currentCompetition");
        var own = competitions.GetProperty("currentCompetitionData");
        Assert.Equal((7, 0), (current.Int("id"), competitions.GetProperty("nextCompetition").Int("id")));
        // Compares the JSON text, so the pupil's own result and the entry in the list must agree
        // in all properties and their order. Single also fails if the pupil is listed twice.
        Assert.Equal(own.ToString(), current.List("winners").Single(result => result.Int("studentId") == 1002).ToString());
        // Children of other families are shown by first name only, even if a sentence without blanks takes its place.
        await backend.Form("POST /v3/students/1007/scores", await backend.SignIn(TestBackend.Other), "scores[0]", """{"exerciseId":601,"stars":3,"isDone":true,"canUpdate":false,"payment":"a"}""");
        var names = (await backend.Send("GET /v2/students/1002/competitions", token)).Json.GetProperty("currentCompetition").List("winners").Select(result => result.Text("studentName")).ToList();
        // Adam Haddad is the pupil who asks and keeps the full name, while Omar belongs to the
        // other family.
        Assert.True(names.Contains("Omar") && names.Contains("Adam Haddad"), string.Join(", ", names));
        // The cases show where a name is cut: after the second part of a hyphenated name, after 20
        // letters, at the first blank that follows a letter, and after three combining marks on
        // one letter. The marks of the Arabic name stay, since none of its letters has more than
        // two.
        foreach (var (name, seen) in new[] { ("Your-mother-called,write-to-0612345678", "Your-mother"), ("Meetmebehindtheschooltoday", "Meetmebehindtheschoo"), (" مُحَمَّد علي", "مُحَمَّد"), ("Zoé Petit", "Zoé"), ("Z\u0301\u0302\u0303\u0304\u0305 Petit", "Z\u0301\u0302\u0303") })
            Assert.Equal(seen, Norvel.Backend.Play.Pupils.FirstNameOf(name));
        var points = current.List("winners").Select(result => result.Int("score")).ToList();
        // Equal scores may stand in either order, since only the points are compared.
        Assert.Equal(points.OrderDescending(), points);
        Assert.Equal(["Book", "Pen"], current.List("winners").Take(2).Select(result => result.GetProperty("gift").Text("giftName")));

        var news = (await backend.Send("GET /v2/students/1002/in-app-notifications", token)).Json;
        Assert.Equal([2, 1], news.EnumerateArray().Select(notification => notification.Int("id")));
        // The gift in a notification belongs to the device that reported it first.
        foreach (var (device, isFirst) in new[] { ("a", true), ("b", false), ("a", true) })
            Assert.Equal(isFirst, (await backend.Form("POST /v2/students/1002/in-app-notifications/1/seen", await backend.SignInAnother(), "device", device)).Json.Flag("first"));
        var avatars = (await backend.Send("GET /v2/icons/avatars/1002", token)).Json.List("icons").ToList();
        Assert.Equal([true, true, false], avatars.Select(avatar => avatar.Flag("isUnlocked")));
    }

    [Fact]
    public async Task RewardsPayOnce()
    {
        var (coins, donuts) = (await Count("coins"), await Count("donuts"));
        var collected = (await backend.Form("POST /v2/students/1002/reward/11/collect", token)).Json;
        Assert.Equal((200, coins + 10), (collected.Int("status"), collected.GetProperty("achievement").Int("coins")));
        // Reward 11 is already collected and 999 adds nothing, so only the 5 donuts of reward 12
        // are new. The coins stay at the 10 from the first collection.
        var both = (await backend.Form("POST /v2/students/1002/reward/collect", token, "rewardsId[0]", "11", "rewardsId[1]", "12", "rewardsId[2]", "999")).Json.GetProperty("achievement");
        Assert.Equal((coins + 10, donuts + 5), (both.Int("coins"), both.Int("donuts")));

        // The coins are refused until the track request below has been sent. The same request then
        // succeeds, and the total of 10 + 5 shows that the refused one added nothing.
        Assert.Equal(409, (await backend.Form("PUT /v2/userAccomplishments", token, "coins", "5")).Code);
        await backend.Form("POST /v2/auth/student/1002/track", token);
        Assert.Equal(coins + 15, (await backend.Form("PUT /v2/userAccomplishments", token, "coins", "5")).Json.Int("coins"));
    }

    [Fact]
    public async Task ThePetBuysAndWears()
    {
        var coins = await Count("coins");
        Assert.Equal(409, (await backend.Form("POST /v2/students/1002/tumbo-item/72/attach", token)).Code);
        // Putting on 71 again changes nothing, 73 joins it, and 74 replaces both.
        foreach (var (item, worn) in new[] { (71, new[] { 71 }), (71, [71]), (73, [71, 73]), (74, [74]) })
        {
            Assert.Equal(200, (await backend.Form($"POST /v2/students/1002/tumbo-item/{item}/attach", token)).Code);
            Assert.Equal(worn, await Worn());
        }
        // The 30 coins are the cost of all the attach requests together, including the repeated
        // one for 71.
        Assert.Equal(coins - 30, await Count("coins"));

        Assert.Equal(200, (await Wear(73, 71)).Code);
        // The order of the request is kept, so 73 comes before 71 here, unlike after the
        // purchases.
        Assert.Equal([73, 71], await Worn());
        // 71 and 74 exclude each other, and the attach request for 72 was refused above. A refused
        // selection leaves the worn items untouched, as the next check shows.
        Assert.Equal((422, 422), ((await Wear(71, 74)).Code, (await Wear(72)).Code));
        Assert.Equal([73, 71], await Worn());
        // Another device has put on a hat, which can't be worn with an outfit: the later change counts. A change for another pet does nothing.
        Assert.Equal(200, (await Wear(74)).Code);
        var other = await backend.SignInAnother();
        // A greater age means an older change. With age 60 the hat is older than the outfit 74 and
        // loses, for pet 4 it doesn't concern pet 3, and with age 0 it is the latest change and
        // replaces 74.
        foreach (var (pet, age, worn) in new[] { ("3", "60", 74), ("4", "0", 74), ("3", "0", 71) })
        {
            await backend.Form("POST /v2/students/1002/tumbo/items/equip", other, "selectedItems[0]", "71", "pet", pet, "age[0]", age, "age[2]", age);
            Assert.Equal([worn], await Worn());
        }

        Assert.Equal(4, (await backend.Form("POST /v2/students/1002/tumbo/4", token)).Json.GetProperty("tumbo").Int("id"));
        // What pet 3 wears doesn't move to pet 4.
        Assert.Empty(await Worn());
        Assert.Equal(422, (await backend.Form("POST /v2/students/1002/tumbo/7", token)).Code);

        // Sends age 0 for the kinds 0 to 6, so the selection counts as made just now. Wear(73, 71)
        // becomes selectedItems[0]=73 and selectedItems[1]=71.
        Task<Answer> Wear(params int[] inItems) => backend.Form("POST /v2/students/1002/tumbo/items/equip", token,
            ["pet", "3", .. Enumerable.Range(0, 7).SelectMany(kind => new[] { $"age[{kind}]", "0" }), .. inItems.SelectMany((item, i) => new[] { $"selectedItems[{i}]", $"{item}" })]);
        async Task<List<int>> Worn() => [.. (await backend.Send("GET /v3/students/1002/tumbo?happiness=-1&energy-1", token)).Data.List("equippedItems").Select(item => item.Int("id"))];
    }

    [Fact]
    public async Task ALargeContestListsTheFirstAndTheNeighboursOfThePupil()
    {
        // Without pooling, the end of the block really closes the file, so no handle outlives it.
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
        {
            database.Open();
            // The temporary table exists only on this connection, so the statement that copies
            // from it must run here, too. It holds the row of pupil 1007 as a template. The old
            // results are deleted so that the ranks depend only on the rows inserted here.
            database.Execute("""
                CREATE TEMP TABLE other AS SELECT * FROM users WHERE id = 1007;
                DELETE FROM finishes; DELETE FROM contestStars;
                INSERT INTO finishes VALUES (1002, 'a', 1, 1, '2026-02-03', 150, 1)
                """);
            // Dapper runs the statements once per element, giving the template a new id each time.
            // This adds the pupils 5001 to 5300 with 1 to 300 stars.
            database.Execute("UPDATE other SET id = 5000 + @stars; INSERT INTO users SELECT * FROM other; INSERT INTO finishes VALUES (5000 + @stars, 'a', 1, 1, '2026-02-03', @stars, 1)",
                Enumerable.Range(1, 300).Select(stars => new { stars }));
        }
        foreach (var path in new[] { "", "/7" })
        {
            var contests = (await backend.Send("GET /v2/students/1002/competitions" + path, token)).Json;
            var (own, winners) = (contests.GetProperty("currentCompetitionData"), contests.GetProperty("currentCompetition").List("winners").ToList());
            // 150 pupils have more than 150 stars, so pupil 1002 is 151st, ahead of pupil 5150
            // with the same number. The list holds the first 100 and two neighbours on either
            // side, which makes the own result the third from the end.
            Assert.Equal([.. Enumerable.Range(1, 100), 149, 150, 151, 152, 153], winners.Select(result => result.Int("studentRank")));
            Assert.Equal($"{own}", $"{winners[^3]}");
            // 150 stars make 1500 points.
            Assert.Equal((1500, "Adam Haddad"), (own.Int("score"), own.Text("studentName")));
        }
        // After the end, all pupils get their results.
        await backend.Restart(static course => course.Replace("2999-12-31", "2026-02-04"));
        Assert.Equal(151, (await backend.Send("GET /v2/students/1002/competitions", token)).Json.GetProperty("previousCompetitions")[0].Int("studentRank"));
    }

    [Fact]
    public async Task LogsAreKeptOnceAndNeverUnderAStrangersName()
    {
        // The second entry isn't JSON and is skipped without failing the request, so two records
        // per sender remain.
        string[] logs = ["logs[0]", """{"message":"one"}""", "logs[1]", "no record", "logs[2]", """{"message":"two"}""", "studentId", "1002"];
        foreach (var sender in new[] { token, token, await backend.SignIn(TestBackend.Other), "" })
            Assert.Equal(200, (await backend.Form("POST /v2/logs/store", sender, logs)).Code);
        // Strangers must not be able to fill the system's log.
        Assert.Equal("", TestContext.Current.TestOutputHelper!.Output);
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Mode=ReadOnly;Pooling=False");
        // The repeated request of the first sender adds no rows, but the same messages from
        // another sender do. Pupil 1002 isn't a child of user 1006, so 0 is stored instead, as it
        // is for the sender without a token.
        Assert.Equal([(1001, 1002), (1001, 1002), (1006, 0), (1006, 0), (0, 0), (0, 0)], database.Query<(int, int)>("SELECT userId, studentId FROM logs ORDER BY id"));
        // Anyone may send logs, so their number is limited.
        for (var i = 0; i < 5; i++)
            await backend.Form("POST /v2/logs/store", "", [.. Enumerable.Range(0, 500).SelectMany(n => new[] { $"logs[{n}]", $$"""{"message":"{{i}} {{n}}"}""" })]);
        // 2 + 5 * 500 records came without a sign-in, and 2000 of them are kept.
        Assert.Equal(2000, database.ExecuteScalar<int>("SELECT count(*) FROM logs WHERE userId = 0"));
    }
}
