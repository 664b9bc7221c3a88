namespace Norvel.Backend.Http;

/// <summary>Who may send a request.</summary>
enum Rights
{
    Public,
    /// <summary>Anyone; a token is used when one is sent.</summary>
    Optional,
    /// <summary>A parent or a member of staff.</summary>
    Any,
    Parent,
    /// <summary>A parent, for a pupil {s} of their own.</summary>
    OwnPupil,
    Staff,
}
