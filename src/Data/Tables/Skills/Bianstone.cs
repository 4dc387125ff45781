namespace Orrin.Data.Tables;

/// <summary>A bian stone, which is set into an acupoint.</summary>
public class BianstoneInfo : ItemInfo
{
    public int StonePos { get; set; }

    /// <summary>A copy for a single stone.</summary>
    public new BianstoneInfo Copy()
    {
        var copy = (BianstoneInfo)base.Copy();
        copy.IsFrag = 0;
        copy.itemContainerType = ItemContainerType.Bag;
        copy.isShowButtonList = true;
        copy.StonePos = 0;
        return copy;
    }
}

[Asset("Bianstone")]
public class BianstoneData : TemplateDict<string, BianstoneInfo>
{
    /// <summary>A new object for a stone of the quality, or null when there is no such stone.</summary>
    public BianstoneInfo? GetItemInfo(string id, int quality)
    {
        if (Find(id)?.Copy() is not { } stone)
            return null;

        stone.iColorLevel = quality;
        return stone;
    }
}
