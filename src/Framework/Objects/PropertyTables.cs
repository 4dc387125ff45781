namespace Orrin.Framework.Objects;

/// <summary>A property as the server describes it; the type is one of <see cref="OuterDataType"/>.</summary>
public struct PropData(string name, int type, uint count)
{
    public static readonly PropData zero = new("", OuterDataType.OUTER_TYPE_UNKNOWN, 0);

    public string strName = name;
    public int nType = type;
    public uint nCount = count;
}

/// <summary>The properties that objects can have. Server messages refer to them by their index here.</summary>
public class PropertyTables
{
    private string? _propMd5;
    private List<PropData>? _propList;

    public static PropertyTables Instance { get; } = new();

    public void Initilize(string digest, List<PropData> props)
    {
        _propMd5 = digest;
        _propList = props;
    }

    /// <summary>The digest of the description, or null before the first one.</summary>
    public string? GetMd5() => _propMd5;

    public List<PropData>? GetPropTables() => _propList;

    public bool GetPropByIndex(int index, out PropData prop)
    {
        bool known = (uint)index < (uint)(_propList?.Count ?? 0);
        prop = known ? _propList![index] : PropData.zero;
        return known;
    }
}
