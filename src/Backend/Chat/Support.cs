namespace Norvel.Backend.Chat;

/// <summary>The sample agent: reads for two seconds, types for one, then gives the same friendly answer to everything.</summary>
sealed class Support(Site site, Rooms rooms, CancellationToken stop)
{
    static readonly TimeSpan Reading = TimeSpan.FromSeconds(2), Typing = TimeSpan.FromSeconds(1);

    public void AnswerSoon(Talker inTalker, string inLocale) => _ = Task.Run(async () =>
    {
        try
        {
            await Task.Delay(Reading, stop);
            var room = site.Store.Do(db => Conversations.RoomOf(db, inTalker));
            await rooms.SendTyping(room, inIsStart: true);
            await Task.Delay(Typing, stop);
            await Answer(inTalker, inLocale switch
            {
                "fr" => "Merci pour votre message ! Cette réponse n’est qu’un exemple, et personne n’a lu votre message. Ici répond la personne qui s’occupe de Lumora pour une école ou une famille.",
                "en" => "Thank you for your message! This answer is only a sample, and nobody has read your message. Whoever runs Lumora for a school or a family answers here.",
                _ => "شكرا على رسالتك! هذا الجواب مجرّد مثال، ولم يقرأ أحد رسالتك. هنا يجيب من يشرف على لومورا في مدرسة أو عائلة.",
            });
            await rooms.SendTyping(room, inIsStart: false);
        }
        catch (OperationCanceledException)
        {
            // The server stops: nobody waits for the answer any more.
        }
        catch (Exception fault)
        {
            site.Log($"Support could not answer: {fault}");
        }
    });

    /// <summary>Stored first, so that nobody sees an answer that a restart would lose.</summary>
    public async Task Answer(Talker inTalker, string inText)
    {
        var (room, support) = site.Store.Do(db => Conversations.Answer(db, inTalker, inText, Clock.Text(site.Clock.Now)));
        await rooms.SendMessage(room, inText, support, room.Id);
    }
}
