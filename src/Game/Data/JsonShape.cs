/*
 * Converts between JSON and objects by reflection, with one cached shape for each type. Json asks
 * Of for the shape of the outermost type; lists and records then ask Of for the shapes of their
 * elements and fields while they read or write, so the calls follow the nesting of the data.
 * Shapes are looked up only at that point and not in constructors, which lets a type contain
 * itself. The shapes share only the cache and don't change once built, while the position in the
 * text is kept in the reader that is passed along by reference.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>Reads and writes one type as JSON. Created once, when the type is first needed.</summary>
abstract class JsonShape
{
    static readonly ConcurrentDictionary<Type, JsonShape> Known = new();

    protected readonly Type type;

    protected JsonShape(Type inType) => type = inType;

    /// <summary>
    /// Only arrays and exactly List&lt;&gt; count as lists. Whatever is neither that nor a simple
    /// value becomes a record, even DateTime, which has no public instance fields and would be
    /// written as {}. Two threads may build the same shape at once, but the dictionary keeps just
    /// one.
    /// </summary>
    public static JsonShape Of(Type inType) => Known.GetOrAdd(inType, static type =>
        type.IsPrimitive || type.IsEnum || type == typeof(string) ? new ValueShape(type)
        : type.IsArray || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? new ListShape(type)
        : new RecordShape(type));

    /// <summary>Reads the reader's current value; null stays null.</summary>
    public object? Read(ref Utf8JsonReader inReader) => inReader.TokenType == JsonTokenType.Null ? null : ReadValue(ref inReader);

    /// <summary>
    /// Also finds private constructors. For a struct it runs the declared parameterless
    /// constructor, so field initializers take effect. A class needs a constructor without
    /// parameters, otherwise this throws.
    /// </summary>
    public virtual object Create() => Activator.CreateInstance(type, nonPublic: true)!;
    /// <summary>
    /// The value must not be null: lists replace null before the call, and records leave the field
    /// out.
    /// </summary>
    public abstract void Write(Utf8JsonWriter inWriter, object inValue);
    /// <summary>
    /// Starts on the first token of a value that isn't null, and must end on its last token,
    /// because the calling loop then reads on to the next key or element.
    /// </summary>
    protected abstract object ReadValue(ref Utf8JsonReader inReader);

    protected void Expect(ref Utf8JsonReader inReader, JsonTokenType inToken)
    {
        if (inReader.TokenType != inToken) throw new JsonException($"{inReader.TokenType} can't become a {type.Name}");
    }

    sealed class ValueShape(Type inType) : JsonShape(inType)
    {
        /// <summary>
        /// For an enum this is the code of its underlying type, so enums have to be told apart by
        /// type.IsEnum.
        /// </summary>
        readonly TypeCode code = Type.GetTypeCode(inType);

        /// <summary>
        /// A string has no constructor without parameters, so the general way would throw.
        /// </summary>
        public override object Create() => type == typeof(string) ? "" : base.Create();

        protected override object ReadValue(ref Utf8JsonReader inReader)
        {
            if (code == TypeCode.Boolean)
                return inReader.TokenType is JsonTokenType.True or JsonTokenType.False
                    ? inReader.GetBoolean()
                    : throw new JsonException($"{inReader.TokenType} can't become a Boolean");
            if (code == TypeCode.String)
            {
                // Counts and codes that are texts here sometimes arrive as numbers.
                if (inReader.TokenType == JsonTokenType.Number) return Encoding.UTF8.GetString(inReader.ValueSpan);
                Expect(ref inReader, JsonTokenType.String);
                return inReader.GetString()!;
            }
            // Names must match in upper and lower case. GetEnumNames and GetEnumValues have the
            // same order, so the index of the name also finds the value.
            if (type.IsEnum && inReader.TokenType == JsonTokenType.String)
                return Array.IndexOf(type.GetEnumNames(), inReader.GetString()) is >= 0 and var index
                    ? type.GetEnumValues().GetValue(index)!
                    : throw new JsonException($"There is no {type.Name} \"{inReader.GetString()}\"");
            Expect(ref inReader, JsonTokenType.Number);
            if (code == TypeCode.Single) return inReader.GetSingle();
            if (code == TypeCode.Double) return inReader.GetDouble();
            // Some servers write whole numbers as 3.0.
            var number = inReader.TryGetInt64(out var whole) ? whole : checked((long)inReader.GetDouble());
            // An enum keeps a number for which it has no name. The checked conversion makes
            // 3000000000 fail for an int instead of turning it into a negative number.
            return type.IsEnum ? Enum.ToObject(type, number)
                : code == TypeCode.Int32 ? checked((int)number)
                : Convert.ChangeType(number, type);
        }

        public override void Write(Utf8JsonWriter inWriter, object inValue)
        {
            if (inValue is string text) inWriter.WriteStringValue(text);
            else if (inValue is bool flag) inWriter.WriteBooleanValue(flag);
            // JSON can't express NaN or infinity. One such value must not make the whole record unreadable.
            else if (inValue is float single) inWriter.WriteNumberValue(float.IsFinite(single) ? single : 0);
            else if (inValue is double real) inWriter.WriteNumberValue(double.IsFinite(real) ? real : 0);
            else inWriter.WriteNumberValue(Convert.ToInt64(inValue));
        }
    }

    sealed class ListShape(Type inType) : JsonShape(inType)
    {
        readonly Type element = inType.IsArray ? inType.GetElementType()! : inType.GetGenericArguments()[0];

        /// <summary>
        /// Arrays have no constructor without parameters; an empty one takes the place of null.
        /// </summary>
        public override object Create() => type.IsArray ? Array.CreateInstance(element, 0) : base.Create();

        protected override object ReadValue(ref Utf8JsonReader inReader)
        {
            Expect(ref inReader, JsonTokenType.StartArray);
            var shape = Of(element);
            var list = type.IsArray ? new ArrayList() : (IList)Create();
            while (inReader.Read() && inReader.TokenType != JsonTokenType.EndArray) list.Add(shape.Read(ref inReader) ?? shape.Create());
            // An array's length isn't known until its end is read, so the elements are collected
            // first and copied here. A null element was replaced by its type's default, which
            // keeps the positions: [1,null,3] becomes 1, 0, 3.
            return list is ArrayList items ? items.ToArray(element) : list;
        }

        public override void Write(Utf8JsonWriter inWriter, object inValue)
        {
            inWriter.WriteStartArray();
            // The shape follows the declared element type, so fields that only a derived class has
            // are not written.
            var shape = Of(element);
            foreach (var item in (IList)inValue) shape.Write(inWriter, item ?? shape.Create());
            inWriter.WriteEndArray();
        }
    }

    sealed class RecordShape : JsonShape
    {
        /// <summary>
        /// Both arrays run in parallel: keys[i] is the JSON key of fields[i], as UTF-8 so that it
        /// can be compared with the reader's bytes directly.
        /// </summary>
        readonly FieldInfo[] fields;
        readonly byte[][] keys;

        public RecordShape(Type inType) : base(inType)
        {
            // GetFields returns inherited public fields, but not the private fields of a base
            // class, even if they have [JsonInclude].
            fields = Array.FindAll(inType.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic), Travels);
            // The fields of these types have capital letters, but the JSON keys don't.
            var isVector = inType == typeof(Vector2) || inType == typeof(Vector3);
            keys = Array.ConvertAll(fields, field => Encoding.UTF8.GetBytes(isVector ? field.Name.ToLowerInvariant() : field.Name));
        }

        static bool Travels(FieldInfo inField) =>
            (inField.IsPublic ? !inField.IsDefined(typeof(JsonIgnoreAttribute)) : inField.IsDefined(typeof(JsonIncludeAttribute)))
            && !typeof(IDictionary).IsAssignableFrom(inField.FieldType) && !typeof(Delegate).IsAssignableFrom(inField.FieldType);

        protected override object ReadValue(ref Utf8JsonReader inReader)
        {
            Expect(ref inReader, JsonTokenType.StartObject);
            // The record stays boxed as an object, so SetValue also works on a struct: it changes
            // this one box, which is returned.
            var record = Create();
            var next = 0;
            while (inReader.Read() && inReader.TokenType != JsonTokenType.EndObject)
            {
                // The key must be compared before the next Read, which moves on to the value.
                var found = Find(ref inReader, ref next);
                inReader.Read();
                if (found is null)
                {
                    // Passes over a whole nested object or array; a simple value needs no further
                    // step.
                    inReader.Skip();
                    continue;
                }
                try
                {
                    if (Of(found.FieldType).Read(ref inReader) is { } value) found.SetValue(record, value);
                }
                catch (Exception error) when (error is JsonException or OverflowException or FormatException)
                {
                    // Each level puts its field in front, so the message shows the path, as in
                    // "ConversationModel.pagination: PaginationChatModel.total: String can't
                    // become a Int32". Overflows become a JsonException here too.
                    throw new JsonException($"{type.Name}.{found.Name}: {error.Message}", error);
                }
            }
            return record;
        }

        /// <summary>
        /// Returns the field with the current key. Keys mostly come in the order of the fields, so the search starts after the last one found.
        /// </summary>
        FieldInfo? Find(ref Utf8JsonReader inReader, ref int inNext)
        {
            // With fields a, b, c and keys a, c, the second search starts at b and finds c on its
            // second try. An unknown key costs one full round and leaves the start where it was.
            for (var tried = 0; tried < fields.Length; tried++)
            {
                var place = inNext;
                inNext = place + 1 == fields.Length ? 0 : place + 1;
                if (inReader.ValueTextEquals(keys[place])) return fields[place];
            }
            return null;
        }

        public override void Write(Utf8JsonWriter inWriter, object inValue)
        {
            inWriter.WriteStartObject();
            for (var i = 0; i < fields.Length; i++)
            {
                // A null field gets no key, so reading the text back gives the constructor's
                // value, which may be something other than null.
                if (fields[i].GetValue(inValue) is not { } value) continue;
                inWriter.WritePropertyName(keys[i]);
                Of(fields[i].FieldType).Write(inWriter, value);
            }
            inWriter.WriteEndObject();
        }
    }
}
