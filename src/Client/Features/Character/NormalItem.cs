using Orrin.Client.Resources;

namespace Orrin.Client.Features.Character;

/// <summary>The cell that shows an item everywhere in the game.</summary>
public sealed partial class NormalItem : SubPanelLogic
{
    /// <summary>What a cell shows.</summary>
    public sealed class NormalItemParam
    {
        /// <summary>Null makes an empty cell.</summary>
        public ItemInfo? itemInfo;
        public string name = "";

        /// <summary>0 shows no count.</summary>
        public long num;

        /// <summary>For the arrow that compares it with what is worn.</summary>
        public int battleAbility;
        public int needCount;

        /// <summary>A press opens the item's tip.</summary>
        public bool showTip;
        public Action? btnAction;
    }

    /// <summary>So far only the picture and the count.</summary>
    protected override void OnOpen(params object?[] args)
    {
        Unbuilt.Here();
        var shown = args is [NormalItemParam given, ..] ? given : new();
        Need<Text>("ItemCount").Content = shown.num > 0 ? $"{shown.num}" : "";
        Need("ItemPic").Active = shown.itemInfo != null;
        if (shown.itemInfo != null)
            BindImage(Need<Image>("ItemPic"), ResourceDefine.IconItemPath + shown.itemInfo.strPhoto);
    }
}
