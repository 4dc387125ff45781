/*
 * Turns a ChatInfo into a row of the chat window: the left layout serves other players and the
 * system, the right one the player's own lines. SetContent stores the line and refills the
 * heading, text and portrait, so a recycled item shows nothing of its previous line. The
 * subclasses supply the heading and the return to their own pool, while the name, office and
 * server text is built here for both. A click on the portrait reads Line at that moment, so it
 * acts on the line now shown.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.Login;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Chat;

/// <summary>A line in the chat window: portrait, name and text.</summary>
[Layout("ChatPanel/LeftChatItem")]
public abstract class ChatItem : SubPanelLogic
{
    private const int EmojiSize = 22;
    private const float MaxTextWidth = 340;

    /// <summary>
    /// Null until the first SetContent. OnClickHeadImage depends on it, so it must change together
    /// with what the row shows.
    /// </summary>
    public ChatInfo? Line { get; private set; }

    public void SetContent(ChatInfo line)
    {
        Line = line;
        Need<TextPic>("Content/Name").Content = FormatChannelTag(line) + FormatTitle(line);
        Need<TextPic>("Content/RealContent/Text").Content = ChatModule.GenerateExpressionCode(line.ShownText, EmojiSize, 1.1f);
        ShowSpeaker(line);
        Open();
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Head"), OnClickHeadImage, isClear: true);
        Need("Content/RealContent/Text").GetComponent<FitContent>()!.MaxWidth = MaxTextWidth;
        Need<TextPic>("Content/RealContent/Text").onHrefClick.Add(this, ChatModule.OnClickUrl);
    }

    /// <summary>Returns the item to its pool.</summary>
    public abstract void DestroySelf();

    /// <summary>The heading above the text.</summary>
    protected abstract string FormatTitle(ChatInfo line);

    /// <summary>
    /// The speaker's name, with the office that the speaker holds in the nation, if any, and the server in the cross-server channel.
    /// </summary>
    protected static string FormatName(ChatInfo line)
    {
        // ShownName is already escaped, so markup in a player's name is not read as tags when the
        // heading is shown as rich text.
        string name = ChatModule.GenerateVipName(line.vip, line.ShownName);
        // CountryTitle 3 in nation 2 reads the text "CampInfoPanel_Official3_2". Title 0, or any
        // nation other than 1 and 2, gives the plain name.
        string title = line is { CountryTitle: > 0, nation: 1 or 2 }
            ? UtilTools.FormatWith(TextManager.GetUIString("ChatFormatNormalLeft"),
                TextManager.GetUIString($"CampInfoPanel_Official{line.CountryTitle}_{line.nation}"), name)
            : UtilTools.FormatWith(TextManager.GetUIString("ChatFormatNormalLeftNoTitle"), name);
        return line.type == ChatType.Cross
            ? title + UtilTools.FormatWith(TextManager.GetUIString("ChatPanel_CrossChat_ServerName"),
                ServerStateManager.GetServerNameByID(line.serverID))
            : title;
    }

    /// <summary>
    /// The test is &gt;= 0 because 0 is a real icon, that of private lines; only -1 leaves the tag
    /// out.
    /// </summary>
    private static string FormatChannelTag(ChatInfo line) => ChatModule.GetChannelNameIndex(line.type) is >= 0 and var number
        ? UtilTools.FormatWith(TextManager.GetUIString("ChatFormatExpressionCodeChannel"), number)
        : "";

    private void ShowSpeaker(ChatInfo line)
    {
        Need("Head/Level").Active = line is { HasSpeaker: true, Level: > 0 };
        BindText("Head/Level/Text", $"{line.Level}");
        Need<UISprite>("Head/Camp").spriteName = line.HasSpeaker ? UtilTools.GetNationSpriteName(line.nation) : "";
        // System lines, a missing role table and an unknown model all give null here, and the next
        // line then falls back to the system portrait.
        string? icon = line.HasSpeaker ? TemplateManager.GetTemplateData<RoleInfoData>()?.Find(line.modelId)?.Icon : null;
        Need<UISprite>("Head/Icon").spriteName = icon ?? GameConfigManager.GetStrVal("ChatSystemHead");
    }

    private void OnClickHeadImage()
    {
        // The pattern also fails while Line is null. The player's own lines and those of the
        // system open no menu.
        if (Line is { HasSpeaker: true, IsMainPlayer: false })
            PlayerMenu.Show(Line);
    }
}

/// <summary>A line of another player or of the system.</summary>
[Layout("ChatPanel/LeftChatItem")]
public sealed class LeftChatItem : ChatItem
{
    public override void DestroySelf() => UIManager.RecycleCommonUI<LeftChatItem>(PoolManagerUtils.PoolKey.Prefab_LeftChatItemU, Node);

    protected override string FormatTitle(ChatInfo line) =>
        (line.IsSystem ? ChatModule.GetChannelName(line.type)
            : line.type == ChatType.Private ? ChatModule.GetFormatPrivateContent(line.ShownName, from: true)
            : FormatName(line)) + "  " + line.showTime;
}

/// <summary>A line of the player.</summary>
[Layout("ChatPanel/RightChatItem")]
public sealed class RightChatItemU : ChatItem
{
    public override void DestroySelf() => UIManager.RecycleCommonUI<RightChatItemU>(PoolManagerUtils.PoolKey.Prefab_RightChatItemU, Node);

    /// <summary>
    /// Mirrors the left heading by putting the time first. A whisper shows its receiver, whose name
    /// is escaped here because ShownName covers only the speaker's.
    /// </summary>
    protected override string FormatTitle(ChatInfo line) => line.showTime + "  "
        + (line.type == ChatType.Private
            ? ChatModule.GetFormatPrivateContent(Engine.Windows.Text.Escape(line.targetName), from: false)
            : FormatName(line));
}
