namespace Norvel.Backend.Requests;

static class SignInRequests
{
    public static void Map(Api inApi)
    {
        inApi.Post("/v3/auth/check-phone", Rights.Public, CheckPhone);
        inApi.Get("/v3/auth/check-phone", Rights.Public, ResendCode);
        inApi.Post("/v3/auth/login", Rights.Public, SignIn);
        inApi.Post("/v2/auth/login/EDITOR", Rights.Public, call =>
            StartSession(call, Passwords.SignInStaff(call, call.Form.Text("username"), call.Form.Text("password"))));
        inApi.Get("/v3/auth/parent", Rights.Any, static call => FamilyKeys.AddTo(call, call.User));
        inApi.Post("/v3/auth/logout", Rights.Optional, SignOut);
        inApi.Get("/v2/auth/logout", Rights.Optional, SignOut);
    }

    /// <summary>
    /// Checks a phone before the sign-in. If it has an account, the account's phone is returned and the parent enters the password next. A
    /// new phone is sent a code for signing up. On a common back-end, the response contains that code only if the request's "code" is the right
    /// one. If the request contains "elsewhere", an account with these digits in another country is
    /// found, too: the parent may have chosen the wrong country.
    /// </summary>
    static PhoneCheck CheckPhone(Call inCall)
    {
        var phone = Phones.Read(inCall, inCall.Form);
        if (Phones.Ask(inCall, phone, inAlsoElsewhere: inCall.Form.Has("elsewhere")) is { } known)
            return new() { phone = known.phone, countryId = known.countryId };
        Phones.DemandNew(phone);
        var typed = inCall.Form.Text("code", "");
        var code = Codes.IsPending(inCall, phone, Codes.SignUp, typed) ? typed : Codes.Remind(inCall, phone, Codes.SignUp) ?? Codes.Send(inCall, phone, Codes.SignUp);
        return new() { accessCode = code, resendSmsCount = Codes.Left(inCall, phone) };
    }

    static PhoneCheck ResendCode(Call inCall)
    {
        var phone = Phones.Read(inCall, inCall.Query);
        if (Phones.Owner(inCall.Db, phone) is not null || Codes.Pending(inCall, phone, Codes.SignUp) is null)
            throw Refused.NotFound();
        // Devices treat only this status as a success.
        inCall.Status = 201;
        return new() { accessCode = Codes.Send(inCall, phone, Codes.SignUp), resendSmsCount = Codes.Left(inCall, phone) };
    }

    static LoginResult SignIn(Call inCall)
    {
        if (inCall.Query.Text("authType", "") == "token_based")
            return StartSession(inCall, Tokens.RedeemOneTime(inCall, inCall.Query.Text("token")));
        return StartSession(inCall, Passwords.SignInParent(inCall, Phones.Read(inCall, inCall.Form), inCall.Form.Text("password")));
    }

    public static LoginResult StartSession(Call inCall, User inUser) =>
        new() { token = Tokens.Issue(inCall, inUser), parent = FamilyKeys.AddTo(inCall, inUser), codeSent = inUser is { role: Role.Parent, verified: false } && HasCode(inCall, Phone.Of(inUser)) };

    /// <summary>Sends a code to confirm the phone, unless one is pending. False when the phone has reached its hourly limit.</summary>
    static bool HasCode(Call inCall, Phone inPhone)
    {
        if (Codes.Remind(inCall, inPhone, Codes.Verification) is not null)
            return true;
        if (Codes.Left(inCall, inPhone) <= 0)
            return false;
        Codes.Send(inCall, inPhone, Codes.Verification);
        return true;
    }

    /// <summary>Revokes the token, and stops push messages to the device whose push token was sent. Chapters that an author has open are released.</summary>
    static object? SignOut(Call inCall)
    {
        if (inCall.Visitor is { } user)
            inCall.Db.Execute("DELETE FROM pushTokens WHERE token = @token AND userId = @id; DELETE FROM openings WHERE userId = @id", new { token = inCall.Form.Text("token", ""), user.id });
        Tokens.Revoke(inCall);
        return null;
    }
}
