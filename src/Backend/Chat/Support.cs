namespace Norvel.Backend.Chat;

/// <summary>
/// Sends the answers of support. The first one comes by itself, after a short pause: on a common back-end, it says that teachers will answer, and the
/// question goes on waiting for them. On a family's own back-end, it says that no answer will come.
/// </summary>
sealed class Support(Site site, Rooms rooms, CancellationToken stop)
{
    static readonly TimeSpan Reading = TimeSpan.FromSeconds(2), Typing = TimeSpan.FromSeconds(1);
    /// <summary>How long a common back-end sends no automatic answer after support has written, so that it doesn't interrupt a conversation.</summary>
    static readonly TimeSpan Pause = TimeSpan.FromDays(1);

    /// <summary>The users whose messages haven't been answered yet.</summary>
    readonly HashSet<Talker> waiting = [];

    /// <summary>Answers a message automatically. Messages that follow each other get one answer together.</summary>
    public void AnswerSoon(Talker inTalker, string inLocale)
    {
        lock (waiting)
            if (!waiting.Add(inTalker))
                return;
        _ = AnswerAfterReading(inTalker, inLocale);
    }

    async Task AnswerAfterReading(Talker inTalker, string inLocale)
    {
        try
        {
            await Task.Delay(Reading, site.Clock.Source, stop);
            if (await site.Do(Site.Server, db => IsTalking(db, inTalker) ? (Room?)null : Conversations.RoomOf(db, inTalker)) is not { } room)
                return;
            await Task.WhenAll(Task.Delay(Typing, site.Clock.Source, stop), rooms.SendTyping(room, inIsStart: true));
            await Answer(inTalker, !site.IsShared ? Alone(inLocale) : inTalker.DeviceId is null ? WithTeachers(inLocale) : BeforeSignIn(inLocale), inIsAutomatic: true);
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

    bool IsTalking(Db inDb, Talker inTalker) => site.IsShared && Conversations.AnsweredAt(inDb, inTalker) is { Length: > 0 } last && Clock.Holds(last, Pause, site.Clock.Now);

    static string WithTeachers(string inLocale) => inLocale switch
    {
        "fr" => "Merci pour ce message ! Cette réponse est automatique. Une personne de l’équipe lira la question et répondra ici, peut-être seulement le prochain jour d’école. Le bouton de la discussion affichera alors un chiffre.",
        "en" => "Thank you for your message! This answer is automatic. Somebody from our team will read your question and answer here, perhaps only on the next school day. The chat button then shows a number.",
        _ => "شكرا على رسالتك! هذا ردّ آليّ. سيقرأ أحد أفراد فريقنا سؤالك ويجيبك هنا، وقد يتأخّر ذلك إلى يوم الدراسة القادم. وحين يصلك الجواب يظهر رقم على زرّ المحادثة.",
    };

    /// <summary>A device forgets its conversation when a user signs in there, so that this user can't read it.</summary>
    static string BeforeSignIn(string inLocale) => inLocale switch
    {
        "fr" => "Merci pour ce message ! Cette réponse est automatique. Une personne de l’équipe répondra sur cette page, peut-être seulement le prochain jour d’école. La réponse disparaît dès que quelqu’un se connecte ici : mieux vaut alors écrire depuis le compte, ou appeler l’école.",
        "en" => "Thank you for your message! This answer is automatic. Somebody from our team will answer on this page, perhaps only on the next school day. The answer is gone once somebody signs in here: then write again from your account, or call the school.",
        _ => "شكرا على رسالتك! هذا ردّ آليّ. سيجيبك أحد أفراد فريقنا في هذه الصفحة، وقد يتأخّر ذلك إلى يوم الدراسة القادم. ويختفي الجواب حين يسجّل أحد الدخول هنا: عندها يرجى الكتابة من جديد من الحساب، أو الاتصال بالمدرسة.",
    };

    static string Alone(string inLocale) => inLocale switch
    {
        "fr" => "Merci pour ce message ! Cette réponse est automatique : Lumora fonctionne sur ce seul ordinateur, et personne ne peut répondre ici. Demandez à l’école, ou à qui vous a donné Lumora.",
        "en" => "Thank you for your message! This answer is automatic: Lumora runs on this computer alone, so nobody can answer you here. Ask your school, or whoever gave you Lumora.",
        _ => "شكرا على رسالتك! هذا ردّ آليّ: يعمل لومورا على هذا الحاسوب وحده، فلا أحد يستطيع أن يجيبك هنا. يرجى سؤال المدرسة أو من أعطاك لومورا.",
    };

    /// <summary>Stores an answer and then sends it, in this order: a restart must not lose an answer that the user has seen.</summary>
    /// <param name="inIsAutomatic">True for an answer that is left out if a teacher has answered meanwhile.</param>
    public async Task Answer(Talker inTalker, string inText, bool inIsAutomatic = false)
    {
        var stored = await site.Do(Site.Server, db => inIsAutomatic && IsTalking(db, inTalker) ? ((Room, int)?)null
            : Conversations.Answer(db, inTalker, inText, Clock.Text(site.Clock.Now), inSettles: !inIsAutomatic || !site.IsShared));
        if (stored is var (room, support))
            await rooms.SendMessage(room, inText, support, room.Id);
    }

    /// <summary>Sends a stored answer to the open chats of its user. Those that are closed load it later.</summary>
    public async Task Send(Room inRoom, int inSupport, string inText)
    {
        try
        {
            await rooms.SendMessage(inRoom, inText, inSupport, inRoom.Id);
        }
        catch (Exception fault)
        {
            site.Log($"An answer could not be sent to the open chats: {fault}");
        }
    }
}
