using System.Globalization;
using System.Security.Cryptography;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Norvel.Engine;

/// <summary>
/// Stores texts by key beyond restarts. Reading and setting work in memory; one background task at a time
/// writes the newest state to the disk, so setting a hundred keys in a frame costs a few writes and no waiting.
/// </summary>
public sealed class SettingsStore
{
    readonly record struct Setting(string Text, bool IsSecret);

    static readonly JsonWriterOptions Format = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly Lock gate = new();
    readonly string file, keyFile;
    readonly Log log;
    Dictionary<string, Setting> settings = [];
    // Secrets as they are stored in the file. Decrypting them takes a while the first time, and none is needed while the program starts.
    readonly Dictionary<string, JsonElement> locked = [];
    SecretBox? secrets;
    Task writer = Task.CompletedTask;
    long changes, saved;
    bool isWriting, mayWrite = true;
    // The file that was read. After a power cut, it may still have its temporary name.
    string source;

    public SettingsStore(string inFolder, Log inLog)
    {
        log = inLog;
        source = file = Path.Combine(inFolder, "settings.json");
        keyFile = Path.Combine(inFolder, "settings.key");
        PrivateFile.CreateFolder(inFolder);
        Load();
    }

    public string Get(string inKey, string inDefault = "")
    {
        lock (gate)
        {
            if (locked.ContainsKey(inKey)) Unlock();
            return settings.TryGetValue(inKey, out var found) ? found.Text : inDefault;
        }
    }

    public bool Has(string inKey)
    {
        lock (gate)
        {
            if (locked.ContainsKey(inKey)) Unlock();
            return settings.ContainsKey(inKey);
        }
    }

    /// <summary>True if the text is encrypted in the file.</summary>
    public bool IsSecret(string inKey)
    {
        lock (gate) return locked.ContainsKey(inKey) || settings.TryGetValue(inKey, out var found) && found.IsSecret;
    }

    public List<string> KeysFrom(string inBeginning)
    {
        lock (gate) return [.. settings.Keys.Concat(locked.Keys).Where(key => key.StartsWith(inBeginning, StringComparison.Ordinal))];
    }

    public void Set(string inKey, string inText) => Put(inKey, new Setting(inText, false));

    /// <summary>Like <see cref="Set"/>, but the text is encrypted in the file. For tokens and other secrets.</summary>
    public void SetSecret(string inKey, string inText) => Put(inKey, new Setting(inText, true));

    public void Delete(string inKey)
    {
        lock (gate)
        {
            Unlock();
            if (settings.Remove(inKey)) Changed();
        }
    }

    /// <summary>Writes either all settings that the action changes or none of them.</summary>
    /// <returns>Whether they are on the disk.</returns>
    public bool WriteAtomically(Action inChanges)
    {
        // The writer copies the settings under the same lock, so it never gets only some of the changes.
        lock (gate) inChanges();
        return Flush();
    }

    /// <summary>Returns when everything that was set so far is on the disk, or its failure is in the log.</summary>
    /// <returns>Whether it is on the disk. Within <see cref="WriteAtomically"/> always true, because that writes at its end.</returns>
    public bool Flush()
    {
        if (gate.IsHeldByCurrentThread) return true;
        Task last;
        long wanted;
        lock (gate)
        {
            StartWriter();
            (last, wanted) = (writer, changes);
        }
        last.Wait();
        lock (gate) return saved >= wanted;
    }

    void Put(string inKey, Setting inSetting)
    {
        lock (gate)
        {
            // The file is always written as a whole, so secrets that aren't decrypted yet would be missing.
            Unlock();
            if (settings.TryGetValue(inKey, out var old) && old == inSetting) return;
            settings[inKey] = inSetting;
            Changed();
        }
    }

    void Changed()
    {
        changes++;
        StartWriter();
    }

    void StartWriter()
    {
        if (isWriting || saved == changes || !mayWrite) return;
        isWriting = true;
        writer = Task.Run(WriteUntilSaved);
    }

    void WriteUntilSaved()
    {
        while (true)
        {
            Dictionary<string, Setting> copy;
            long taken;
            lock (gate)
            {
                if (saved == changes)
                {
                    isWriting = false;
                    return;
                }
                copy = new(settings);
                taken = changes;
            }
            try
            {
                Save(copy);
                lock (gate) saved = taken;
            }
            catch (Exception error)
            {
                // A full disk may have room again later: the next change or Flush retries.
                lock (gate) isWriting = false;
                log.Error($"Settings could not be saved: {error.Message}");
                return;
            }
        }
    }

    void Save(Dictionary<string, Setting> inSettings)
    {
        using var content = new MemoryStream();
        using (var json = new Utf8JsonWriter(content, Format))
        {
            json.WriteStartObject();
            foreach (var (key, setting) in inSettings)
            {
                if (!setting.IsSecret)
                {
                    json.WriteString(key, setting.Text);
                    continue;
                }
                secrets ??= SecretBox.Create(keyFile);
                json.WriteStartObject(key);
                json.WriteString("secret", secrets.Lock(key, setting.Text));
                json.WriteEndObject();
            }
            json.WriteEndObject();
        }
        // Writing deletes the file with the temporary name.
        if (source != file) PrivateFile.Move(source, file);
        source = file;
        PrivateFile.Write(file, content.GetBuffer().AsSpan(0, (int)content.Length));
    }

    void Load()
    {
        using var unfinished = ReadUnfinished();
        if (unfinished == null && !File.Exists(file)) return;
        try
        {
            secrets = SecretBox.Open(keyFile);
            using var json = unfinished ?? JsonDocument.Parse(PrivateFile.Read(file));
            foreach (var entry in json.RootElement.EnumerateObject())
            {
                if (entry.Value.ValueKind == JsonValueKind.String) settings[entry.Name] = new Setting(entry.Value.GetString()!, false);
                else locked[entry.Name] = entry.Value.Clone();
            }
        }
        catch (IOException error)
        {
            // Another program, such as a virus scanner, has the file open. The file isn't damaged, so it must stay as it is for the next start.
            mayWrite = false;
            log.Error($"Settings could not be read ({error.Message}); nothing will be saved");
        }
        catch (Exception error) when (error is JsonException or UnauthorizedAccessException or InvalidOperationException)
        {
            settings = [];
            locked.Clear();
            SetAside(inIsCopy: false, error.Message);
        }
    }

    /// <summary>
    /// Reads the newest settings if they still have their temporary name: a power cut undoes the renaming of the last seconds, though the content is on
    /// the disk. Another process may be writing the file, so only <see cref="Save"/> renames it.
    /// </summary>
    /// <returns>Null if there is no such file, or if it is incomplete.</returns>
    JsonDocument? ReadUnfinished()
    {
        var path = file + PrivateFile.NewSuffix;
        try
        {
            if (!File.Exists(path) || File.GetLastWriteTimeUtc(path) < File.GetLastWriteTimeUtc(file)) return null;
            var json = JsonDocument.Parse(PrivateFile.Read(path));
            source = path;
            return json;
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException) { return null; }
    }

    void Unlock()
    {
        if (locked.Count == 0) return;
        var lost = new List<string>();
        foreach (var (name, box) in locked)
            if (Unlock(name, box) is { } text) settings[name] = new Setting(text, true);
            else lost.Add(name);
        locked.Clear();
        if (lost.Count > 0) SetAside(inIsCopy: true, $"no key opens {string.Join(", ", lost)}");
    }

    string? Unlock(string inName, JsonElement inBox)
    {
        try { return inBox.GetProperty("secret").GetString() is { } secret ? secrets?.Unlock(inName, secret) : null; }
        catch (Exception error) when (error is CryptographicException or FormatException or KeyNotFoundException or InvalidOperationException) { return null; }
    }

    void SetAside(bool inIsCopy, string inReason)
    {
        var aside = $"{file}.unreadable-{DateTime.UtcNow.ToString("yyyyMMdd'T'HHmmssfff", CultureInfo.InvariantCulture)}";
        try
        {
            if (inIsCopy) File.Copy(source, aside);
            else
            {
                PrivateFile.Move(source, aside);
                source = file;
            }
            log.Error($"Settings could not be read ({inReason}); the file was kept as {aside}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            mayWrite = false;
            log.Error($"Settings could not be read ({inReason}) nor set aside ({error.Message}); nothing will be saved");
        }
    }
}
