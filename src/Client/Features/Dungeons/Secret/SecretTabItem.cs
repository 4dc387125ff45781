using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A chapter: a narrow picture, which opens to its dungeons.</summary>
[Layout("SecretCloneSelectPanel/SecretTabItem")]
public sealed class SecretTabItem : SubPanelLogic
{
    public const float ClosedWidth = 150;
    private const float ItemWidth = 216;
    private const double TweenSeconds = 0.25;

    /// <summary>The parent of its dungeons' cells.</summary>
    public Node Items => Need("Items");

    /// <param name="choose">Null while all of it is closed to the player.</param>
    public void Show(int chapter, bool hasAward, Action? choose, string condition)
    {
        Open();
        BindText("Title", UtilTools.FormatWith(TextManager.GetUIString("SecretTabItem_Title"), TextManager.GetUIString($"Num{chapter}")));
        BindImage(Need<Image>("Picture"), $"{ResourceDefine.UITexPath}Secret/zj{chapter:000}" + (choose == null ? "" : "_01"));
        Need("Lock").Active = choose == null;
        Need("RedPoint").Active = hasAward;
        BindButton(Need<Button>("Enter"), choose ?? (() => SystemText.ShowMsgTips(condition, PromptType.Style.FAILED)), ButtonAniType.none);
    }

    /// <summary>Widens to fit a number of dungeons; 0 closes the chapter.</summary>
    public Tween TweenWidth(int items)
    {
        var size = Node.GetOrAddComponent<Sizing>();
        return size.TweenPreferredSize(new(ClosedWidth + (items * ItemWidth), size.PreferredHeight), TweenSeconds);
    }
}
