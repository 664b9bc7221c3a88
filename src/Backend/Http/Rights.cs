namespace Norvel.Backend.Http;

/// <summary>The users who may send a request.</summary>
enum Rights
{
    Public,
    /// <summary>Anyone. If the request has a token, its user is signed in.</summary>
    Optional,
    /// <summary>A parent or a member of staff.</summary>
    Any,
    Parent,
    /// <summary>A parent, if the pupil {s} in the path is their child.</summary>
    OwnPupil,
    Staff,
}
