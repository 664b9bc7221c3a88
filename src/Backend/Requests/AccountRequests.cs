namespace Norvel.Backend.Requests;

/// <summary>Requests to sign up, and for everything that a parent changes in the account.</summary>
static class AccountRequests
{
    public static void Map(Api inApi)
    {
        inApi.Post("/v3/auth/register", Rights.Public, Register);
        inApi.Post("/v2/check-parent", Rights.Public, call => SignInRequests.StartSession(call, Tokens.RedeemOneTime(call, call.Form.Text("token"))));
        inApi.Post("/v3/auth/parent", Rights.Parent, UpdateSettings);
        inApi.Post("/v3/auth/parent/update-phone", Rights.Parent, ChangePhone);
        inApi.Post("/v3/auth/parent-verify", Rights.Parent, Verify);
        // A confirmed phone needs no such code. The school would read it out in place of the one for a new password.
        inApi.Post("/v3/auth/parent-verify/resend", Rights.Parent, call => call.User.verified ? null : Sent(Codes.Send(call, Phone.Of(call.User), Codes.Verification)));
        inApi.Post("/v3/auth/password-reset/create", Rights.Optional, StartReset);
        inApi.Post("/v3/auth/password-reset/reset", Rights.Optional, ResetPassword);
        inApi.Post("/v3/auth/verify-students", Rights.Parent, call =>
        {
            call.Db.Execute("UPDATE users SET fixStudents = 0 WHERE id = @id", new { call.User.id });
            return null;
        });
        inApi.Delete("/v2/users", Rights.Parent, DeleteAccount);
    }

    // The code for an existing account is sent only to its phone. In a response, it would let anyone who knows the number take over the account.
    static PhoneCheck? Sent(string inCode) => inCode == Codes.Withheld ? new() { accessCode = inCode } : null;

    static Registration Register(Call inCall)
    {
        var (phone, code) = (Phones.Read(inCall, inCall.Form), inCall.Form.Text("password"));
        // If the request is repeated, the account exists already and its code has become the password.
        var isRepeated = Codes.WasJustRedeemed(inCall, phone, Codes.SignUp);
        var parent = isRepeated ? Passwords.SignInParent(inCall, phone, code, inWrongStatus: 422) : Create(inCall, phone, code);
        // A device that missed the response may now send another level. It is stored if the pupil hasn't begun to play.
        if (isRepeated && inCall.Form.Number("levelId") is var level && Levels.IsForPupils(inCall, level))
            inCall.Db.Execute("UPDATE users SET levelId = @level WHERE role = 2 AND parentId = @id AND tumboId = 0 AND fullName = ''", new { level, parent.id });
        var token = Tokens.Issue(inCall, parent);
        // If the request is repeated, either caller may be a classmate who has seen the code on the parent's screen.
        Tokens.SetProven(inCall, parent.id, isRepeated ? "" : inCall.Now);
        return new() { parent = FamilyKeys.AddTo(inCall, parent), student = Pupils.OfParent(inCall, parent.id).FirstOrDefault(), token = token };
    }

    static User Create(Call inCall, Phone inPhone, string inCode)
    {
        var level = inCall.Form.Number("levelId");
        Phones.DemandNew(inPhone);
        if (!Levels.IsForPupils(inCall, level) || Phones.Owner(inCall.Db, inPhone) is not null)
            throw Refused.Value();
        Codes.Redeem(inCall, inPhone, Codes.SignUp, inCode);
        var parent = new User { role = Role.Parent, phone = inPhone.Digits, countryId = inPhone.Country, fullPhone = inPhone.Full, verified = true, verifiedAt = inCall.Now };
        inCall.Db.Insert("users", parent);
        inCall.Db.Execute("UPDATE users SET createdAt = @Now WHERE id = @id", new { parent.id, inCall.Now });
        Passwords.Set(inCall, parent, inCode);
        Pupils.Add(inCall, new() { parentId = parent.id, levelId = level });
        return parent;
    }

    static SettingsResult UpdateSettings(Call inCall)
    {
        var parent = inCall.User;
        var phone = Phones.Get(inCall.Db, inCall.Form.Text("phone", parent.phone), parent.countryId);
        if (phone.Digits != parent.phone)
        {
            if (!Phones.IsValid(phone))
                return new() { errorCode = SettingsResult.InvalidPhone };
            if (Phones.IsTaken(inCall, phone))
                return new() { errorCode = SettingsResult.UsedPhone };
        }
        inCall.Form.Fill(parent, "fullName", "email", "address", "stateId", "gender");
        parent.fullName = Pupils.NameOf(parent.fullName);
        inCall.Db.Update("users", parent);
        return new() { updatePhone = phone.Digits != parent.phone };
    }

    /// <summary>
    /// Changes the account's phone. On a common back-end, first the new phone must answer: until the request contains its code, the response says how the
    /// parent gets that code, and nothing changes.
    /// </summary>
    static PhoneCheck? ChangePhone(Call inCall)
    {
        Passwords.Require(inCall, inCall.Form.Text("password"), inWrongStatus: 400);
        var code = inCall.Form.Text("countryCode", "");
        var country = inCall.Db.First<int>("SELECT id FROM documents WHERE kind = 'countries' AND json ->> 'countryCode' = @code", new { code });
        if (country == 0)
            country = inCall.User.countryId;
        var phone = Phones.Get(inCall.Db, inCall.Form.Text("newPhone"), country);
        if (!Phones.IsValid(phone) || Phones.IsTaken(inCall, phone))
            throw Refused.Value();
        // If the request is repeated, the account has this phone already.
        if (phone.Full != inCall.User.fullPhone)
        {
            Tokens.DemandProven(inCall);
            var typed = inCall.Form.Text("code", "");
            // This is the code for signing up: if a stranger asks for one with the new number, the school still reads out the one that the parent needs.
            if (!inCall.Site.ShowsCodes && !Codes.IsPending(inCall, phone, Codes.SignUp, typed))
                // A parent whose text message got lost sends the number again, without a code. Wrong digits send nothing.
                return new() { accessCode = (typed == "" ? null : Codes.Remind(inCall, phone, Codes.SignUp)) ?? Codes.Send(inCall, phone, Codes.SignUp) };
            Codes.Void(inCall.Db, Phone.Of(inCall.User));
            Codes.Void(inCall.Db, phone);
        }
        // A region belongs to one country.
        inCall.Db.Execute("UPDATE users SET phone = @Digits, stateId = iif(countryId = @Country, stateId, 0), countryId = @Country, fullPhone = @Full WHERE id = @id",
            new { phone.Digits, phone.Country, phone.Full, inCall.User.id });
        return null;
    }

    static object? Verify(Call inCall)
    {
        if (inCall.User.verified)
            return null;
        Codes.Redeem(inCall, Phone.Of(inCall.User), Codes.Verification, inCall.Form.Text("code"));
        inCall.Db.Execute("UPDATE users SET verified = 1, verifiedAt = @Now WHERE id = @id", new { inCall.Now, inCall.User.id });
        return null;
    }

    /// <summary>201: a code was sent. 200: the phone has reached its hourly limit.</summary>
    static object? StartReset(Call inCall)
    {
        var phone = Phones.Read(inCall, inCall.Form);
        if (Phones.Ask(inCall, phone) is null)
            throw Refused.Value();
        if (Codes.Left(inCall, phone) <= 0)
            return null;
        inCall.Status = 201;
        return Sent(Codes.Send(inCall, phone, Codes.Reset));
    }

    static object? ResetPassword(Call inCall)
    {
        var (phone, code) = (Phones.Read(inCall, inCall.Form), inCall.Form.Text("token"));
        // If the request is repeated, the code has already become the password.
        if (Codes.WasJustRedeemed(inCall, phone, Codes.Reset))
        {
            Passwords.SignInParent(inCall, phone, code, inWrongStatus: 422);
            return null;
        }
        Codes.Redeem(inCall, phone, Codes.Reset, code);
        var parent = Phones.Owner(inCall.Db, phone)!;
        Passwords.Set(inCall, parent, code);
        // The parent continues in the same dialog, so this device stays signed in.
        Tokens.RevokeOthers(inCall, parent.id);
        Tokens.SetProven(inCall, parent.id, inCall.Now);
        // A push message contains a token that signs a device in, so the other devices must get none. This device subscribes again whenever the
        // parent's home screen opens.
        inCall.Db.Execute("DELETE FROM pushTokens WHERE userId = @id", new { parent.id });
        return null;
    }

    static Deletion DeleteAccount(Call inCall)
    {
        Passwords.Require(inCall, inCall.Form.Text("password"));
        Tokens.DemandProven(inCall);
        Families.Delete(inCall, inCall.User);
        return new();
    }
}
