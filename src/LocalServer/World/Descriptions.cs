using Orrin.Data.Protocol;
using Orrin.Framework.Objects;

namespace Orrin.LocalServer.World;

/// <summary>
/// The numbered lists of property and record names, which messages refer to by number. The first value of a new name decides its type.
/// Clients get the longer list before the next message.
/// </summary>
internal sealed class Descriptions
{
    // Clients expect these types, whatever the first value is.
    private static readonly (int Type, string[] Names)[] s_fixedTypes =
    [
        (OuterDataType.OUTER_TYPE_WIDESTR,
        [
            ObjPropDefine.PropName, ObjPropDefine.PropMasterName, ObjPropDefine.PropGuildName, ObjPropDefine.PropGuildShortName,
        ]),
        (OuterDataType.OUTER_TYPE_QWORD,
        [
            ObjPropDefine.PropHP, ObjPropDefine.PropMaxHP, ObjPropDefine.PropPlayerExp, ObjPropDefine.PropPlayerUpgradeExp,
            ObjPropDefine.ErrantryValue, ObjPropDefine.PropFunctionState, ObjPropDefine.FuncActivityAwardState,
            ObjPropDefine.PropBoughtVipItem, ObjPropDefine.PropPickedVipItem, ObjPropDefine.PlayerFundFlag,
            ObjPropDefine.PropPlayerGlobalFlag, ObjPropDefine.LimitGiftData, ObjPropDefine.QuitGuildDate, ObjPropDefine.OneKeyJoinTime,
            ObjPropDefine.RoleCreateTime, ObjPropDefine.RouletteLastTime,
        ]),
        (OuterDataType.OUTER_TYPE_FLOAT,
        [
            ObjPropDefine.PropMoveSpeed, ObjPropDefine.PropTotalPay, ObjPropDefine.PropTotalWeeklyScore,
        ]),
    ];

    private readonly OrderedDictionary<string, int> _properties = [];
    private readonly OrderedDictionary<string, int[]> _records = [];

    public Descriptions()
    {
        foreach ((int type, string[] names) in s_fixedTypes)
        {
            foreach (string name in names)
                _properties.Add(name, type);
        }
    }

    /// <summary>Incremented whenever a name is added.</summary>
    public int Version { get; private set; } = 1;

    public IReadOnlyList<KeyValuePair<string, int>> Properties => _properties;

    public IReadOnlyList<KeyValuePair<string, int[]>> Records => _records;

    /// <summary>Converts a value to the type of its property.</summary>
    public object FitProperty(string name, object value)
    {
        if (!_properties.TryGetValue(name, out int type))
        {
            type = WireValue.TypeOf(value);
            _properties.Add(name, type);
            Version++;
        }
        return WireValue.Fit(value, type, name);
    }

    /// <summary>Converts a row to the column types of its record.</summary>
    public object[] FitRow(string record, object[] row)
    {
        if (!_records.TryGetValue(record, out int[]? types))
        {
            types = Array.ConvertAll(row, WireValue.TypeOf);
            _records.Add(record, types);
            Version++;
        }
        if (row.Length != types.Length)
            throw new ArgumentException($"{record} has {types.Length} columns, not {row.Length}");
        object[] converted = new object[row.Length];
        for (int column = 0; column < row.Length; column++)
            converted[column] = WireValue.Fit(row[column], types[column], record);
        return converted;
    }

    public (int Index, int Type) Property(string name)
    {
        int index = _properties.IndexOf(name);
        return (index, _properties.GetAt(index).Value);
    }

    /// <summary>The number of a record and the types of its columns. The number is negative until the record has had a row.</summary>
    public (int Index, int[] Types) Record(string name)
    {
        int index = _records.IndexOf(name);
        return (index, index < 0 ? [] : _records.GetAt(index).Value);
    }
}
