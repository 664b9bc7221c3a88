namespace Norvel.Backend.Chat;

/// <summary>The sample support agent: reads for two seconds, types for one, then gives the same friendly answer to everything.</summary>
sealed class Support(Site site, Rooms rooms, CancellationToken stop)
{
    static readonly TimeSpan Reading = TimeSpan.FromSeconds(2), Typing = TimeSpan.FromSeconds(1);

    /// <summary>The users whose messages haven't been answered yet.</summary>
    readonly HashSet<Talker> waiting = [];

    /// <summary>Answers a message. Messages that follow each other get one answer together.</summary>
    public void AnswerSoon(Talker inTalker, string inLocale)
    {
        lock (waiting)
            if (!waiting.Add(inTalker))
                return;
        _ = Task.Run(() => AnswerAfterReading(inTalker, inLocale));
    }

    async Task AnswerAfterReading(Talker inTalker, string inLocale)
    {
        try
        {
            await Task.Delay(Reading, stop);
            var room = await site.Do(Site.Server, db => Conversations.RoomOf(db, inTalker));
            await rooms.SendTyping(room, inIsStart: true);
            await Task.Delay(Typing, stop);
            await Answer(inTalker, inLocale switch
            {
                "fr" => "Merci pour ce message ! Personne ne l’a lu : cette réponse automatique n’est qu’un exemple. En usage réel, l’équipe qui s’occupe de Lumora répondra ici.",
                "en" => "Thank you for your message! This is an automatic sample answer: nobody has read what you wrote. In real use, the people in charge of Lumora will answer you here.",
                _ => "شكرا على رسالتك! هذا مثال على ردّ آليّ، ولم يقرأ أحد رسالتك. عند الاستعمال الفعلي يصلك هنا جواب الفريق المشرف على لومورا.",
            });
            await rooms.SendTyping(room, inIsStart: false);
        }
        catch (OperationCanceledException)
        {
            // The server is stopping, so no client waits for the answer.
        }
        catch (Exception fault)
        {
            site.Log($"Support could not answer: {fault}");
        }
        finally
        {
            lock (waiting)
                waiting.Remove(inTalker);
        }
    }

    /// <summary>Stores an answer and then sends it, in this order: a restart must not lose an answer that the user has seen.</summary>
    public async Task Answer(Talker inTalker, string inText)
    {
        var (room, support) = await site.Do(Site.Server, db => Conversations.Answer(db, inTalker, inText, Clock.Text(site.Clock.Now)));
        await rooms.SendMessage(room, inText, support, room.Id);
    }
}
