namespace Norvel.Backend.Editing;

/// <summary>Requests for the pictures and clips that authors choose from. Lists are sent page by page.</summary>
static class AssetRequests
{
    const int UsualPage = 30, LargestPage = 200;

    public static void Map(Api inApi)
    {
        inApi.Get("/v2/iconCategories/{id}/icons", Rights.Staff, call => IconPage(call, "family = 'pictures' AND category = @category", call.Id("id")));
        inApi.Get("/v2/icons-search", Rights.Staff, call => IconPage(call, Library("'pictures'"), -1));
        inApi.Post("/v2/icons/{id}", Rights.Staff, Rename);
        inApi.Get("/v2/vocals/categories", Rights.Staff, call => Documents.All(call, Documents.ClipCategories));
        inApi.Get("/v2/vocals/categories/{id}", Rights.Staff, call => ClipPage(call, "categoryId = @category", call.Id("id")));
        inApi.Get("/v2/vocals/search", Rights.Staff, call => ClipPage(call, "1", -1));
    }

    /// <summary>The icons for subjects and chapters: all pictures. They belong to no level, so the response is the same for all levels.</summary>
    public static IconPage LevelIcons(Call inCall)
    {
        var category = inCall.Query.Number("categoryId", -1);
        return IconPage(inCall, Library("'levels', 'chapters'") + " AND (@category = -1 OR category = @category)", category);
    }

    /// <summary>
    /// The condition for all pictures of the library, each once. A picture can have an icon in several families: then the one in the first families counts.
    /// </summary>
    static string Library(string inFirst) =>
        $"family IN ('pictures', 'levels', 'chapters') AND (family IN ({inFirst}) OR picture NOT IN (SELECT picture FROM icons WHERE family IN ({inFirst})))";

    static IconPage IconPage(Call inCall, string inCondition, int inCategory)
    {
        const string Filter = " AND (@key = '' OR instr(plain(name), plain(@key)) > 0) AND substr(addedAt, 1, 10) >= @start AND substr(addedAt, 1, 10) <= @end";
        var values = new
        {
            category = inCategory, key = inCall.Query.Text("key", ""), start = Date(inCall, "startDate", ""), end = Date(inCall, "endDate", "9999"),
        };
        var total = inCall.Db.First<int>($"SELECT count(*) FROM icons WHERE {inCondition}{Filter}", values);
        var page = new Paging(inCall, total);
        // Names that contain the key as a whole word come first: "rain" finds the rain before the train.
        const string IsPart = "instr(' ' || replace(plain(name), ',', '') || ' ', ' ' || plain(@key) || ' ') = 0, ";
        return new(Icons.Query(inCall.Db, inCondition + Filter, values, page.Limit, IsPart))
        {
            category = inCategory, currentPage = page.Number, totalPages = page.Count, remainingPages = page.Count - page.Number,
            nextUrl = page.Next, previousUrl = page.Previous,
        };
    }

    static ClipPage ClipPage(Call inCall, string inCondition, int inCategory)
    {
        const string Filter = " AND (@key = '' OR instr(plain(name), plain(@key)) > 0 OR instr(plain(text), plain(@key)) > 0)";
        var values = new { category = inCategory, key = inCall.Query.Text("key", "") };
        var total = inCall.Db.First<int>($"SELECT count(*) FROM clips WHERE {inCondition}{Filter}", values);
        var page = new Paging(inCall, total);
        // The wanted text comes first. Without it, the shortest one does: it has the wanted words, but perhaps other capitals or vowel marks.
        return new(Clips.Query(inCall.Db, inCondition + Filter, values, page.Limit, values.key.Length > 0 ? "text <> @key, length(plain(text)), " : ""))
        {
            category = inCategory, currentPages = page.Number, totalPages = page.Count, remainingPages = page.Count - page.Number,
            nextUrl = page.Next, previousUrl = page.Previous,
        };
    }

    static string Date(Call inCall, string inKey, string inNone) =>
        Clock.IsDate(inCall.Query.Text(inKey, "")) ? inCall.Query.Text(inKey) : inNone;

    static Icon Rename(Call inCall)
    {
        var id = inCall.Once(() =>
        {
            inCall.Db.Execute("UPDATE icons SET name = @name WHERE id = @id", new { id = inCall.Id("id"), name = inCall.Form.Text("name") });
            return inCall.Id("id");
        });
        return Icons.Query(inCall.Db, "id = @id", new { id }).FirstOrDefault() ?? throw Refused.NotFound();
    }

    /// <summary>The position of a page in its list, and the addresses of the previous and the next page.</summary>
    sealed class Paging
    {
        readonly Call call;
        readonly int size;

        public Paging(Call inCall, int inTotal)
        {
            call = inCall;
            var wanted = int.TryParse(inCall.Query.Text("itemsPerPage", ""), CultureInfo.InvariantCulture, out var number) ? number : UsualPage;
            size = wanted < 1 ? UsualPage : Math.Min(wanted, LargestPage);
            Count = Math.Max(1, (inTotal + size - 1) / size);
            Number = Math.Clamp(inCall.Query.Number("page", 1), 1, Count);
        }

        public int Number { get; }
        public int Count { get; }
        public string Limit => string.Create(CultureInfo.InvariantCulture, $"LIMIT {size} OFFSET {(Number - 1) * size}");
        public string Next => Number < Count ? Address(Number + 1) : "";
        public string Previous => Number > 1 ? Address(Number - 1) : "";

        // The address contains the filters of the request, such as "key". The authoring tool appends them once more; the last value counts.
        string Address(int inPage) => call.Site.PublicAddress + call.Path + "?" + string.Join("&", call.Query.Pairs
            .Where(pair => pair.Key != "page").Append(KeyValuePair.Create("page", inPage.ToString(CultureInfo.InvariantCulture)))
            .Select(pair => Uri.EscapeDataString(pair.Key) + "=" + Uri.EscapeDataString(pair.Value)));
    }
}
