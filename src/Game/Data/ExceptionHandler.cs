/*
 * Builds English error texts by putting the caller's names and ids into fixed sentences. Nothing
 * is thrown or logged here, so the caller has to pass the returned text on. A null name doesn't
 * fail but leaves a gap, because joining strings treats null as empty.
 */
namespace Norvel.Data;

/// <summary>The texts of programming and data errors.</summary>
public static class ExceptionHandler
{
    public static string NullReference(string inName) => inName + " must be not null !";
    public static string TemplateNotFound(string inName) => "[" + inName + "] Template Not Found In Templates System!";
    public static string MismatchingModels(string inSection, string inModel) => "Cannot use [" + inModel + "] inside the [" + inSection + "] section!";
    public static string IconNotFound(int inIconId) => $"Icon [{inIconId}] not found !";
    /// <summary>
    /// Only the second argument gets brackets: ("Label", "verbs", "Chapter") gives "Label [verbs]
    /// not found in Chapter".
    /// </summary>
    public static string NotFound(string inElement, string inType, string inGroup) => inElement + " [" + inType + "] not found in " + inGroup;
    public static string TemplateNameNotFound(string inLanguage, string inTemplate) => "Template[" + inTemplate + "] Does Not Support Language[" + inLanguage + "] Yet";
    public static string FieldNotFound(QuizFieldsType inType, string inTemplate) => $"Template[{inTemplate}] Does Not contains the field [{inType}]!";
    public static string LoadingAddressableAssetFailed(string inReference, string inCode) => "Loading Addressable Asset with reference[" + inReference + "] Failed. Error code: " + inCode;
}
