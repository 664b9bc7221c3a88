using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Norvel.Backend.Dev;

namespace Norvel.Backend.Http;

/// <summary>All records that are sent or stored as JSON. Their metadata is generated at compile time, so that the first response is quick.</summary>
[JsonSourceGenerationOptions(IncludeFields = true, DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
    GenerationMode = JsonSourceGenerationMode.Metadata, AllowTrailingCommas = true)]
[JsonSerializable(typeof(Course))]
[JsonSerializable(typeof(AccountsFile))]
[JsonSerializable(typeof(LoginResult))]
[JsonSerializable(typeof(Registration))]
[JsonSerializable(typeof(PhoneCheck))]
[JsonSerializable(typeof(SettingsResult))]
[JsonSerializable(typeof(Message))]
[JsonSerializable(typeof(Deletion))]
[JsonSerializable(typeof(LogRecord))]
[JsonSerializable(typeof(List<User>))]
[JsonSerializable(typeof(List<Category>))]
[JsonSerializable(typeof(List<Label>))]
[JsonSerializable(typeof(List<Situation>))]
[JsonSerializable(typeof(List<TemplateCount>))]
[JsonSerializable(typeof(List<Level>))]
[JsonSerializable(typeof(List<Subject>))]
[JsonSerializable(typeof(List<ChapterType>))]
[JsonSerializable(typeof(List<Chapter>))]
[JsonSerializable(typeof(List<ClipCategory>))]
[JsonSerializable(typeof(IconData))]
[JsonSerializable(typeof(IconPage))]
[JsonSerializable(typeof(AudioData))]
[JsonSerializable(typeof(ClipPage))]
[JsonSerializable(typeof(Gain))]
[JsonSerializable(typeof(PetChoice))]
[JsonSerializable(typeof(Purchase))]
[JsonSerializable(typeof(Collection))]
[JsonSerializable(typeof(List<PetItemCategory>))]
[JsonSerializable(typeof(List<RewardCategory>))]
[JsonSerializable(typeof(List<Notification>))]
[JsonSerializable(typeof(Sighting))]
[JsonSerializable(typeof(Competitions))]
[JsonSerializable(typeof(CompetitionUpdate))]
[JsonSerializable(typeof(Conversation))]
[JsonSerializable(typeof(List<Talk>))]
[JsonSerializable(typeof(ChatEvent))]
[JsonSerializable(typeof(TypingEvent))]
[JsonSerializable(typeof(Greeting))]
[JsonSerializable(typeof(List<Fault>))]
[JsonSerializable(typeof(List<LoggedRequest>))]
[JsonSerializable(typeof(List<Sms>))]
sealed partial class Json : JsonSerializerContext
{
    // The attribute's options apply only to Default, so they are repeated here. Arabic letters are written as they are, not as escape sequences.
    public static readonly Json Shared = new(new JsonSerializerOptions
    {
        IncludeFields = true,
        AllowTrailingCommas = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    });
}
