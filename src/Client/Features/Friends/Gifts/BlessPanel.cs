/*
 * Lets the player confirm one blessing. Bless must be called with the blessing to send; it fills
 * the window and keeps the blessing for OnClickSendBtn, which turns it into an index and sends it.
 */
namespace Orrin.Client.Features.Friends;

/// <summary>A blessing for a friend's milestone. The phrase isn't sent: the server only gets the index of the blessing.</summary>
public sealed class BlessPanel : PanelLogic
{
    private NodeCopies _phrases = null!;
    private BlessingRecordItem? _blessing;

    [OpenWith]
    public void Bless(BlessingRecordItem blessing)
    {
        // Empty entries are dropped, so "A,,B" gives two phrases and a missing setting gives none.
        string[] phrases = (GameConfigManager.GetStrVal("BlessItems") ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries);
        // The text needs the award and the role's counters, and the choice needs a phrase. If any
        // is missing, the window closes instead of opening half filled.
        if (phrases.Length == 0 || blessing.Award is not { } award || ObjectManager.mRole?.Get<Gifts>() is not { } gifts)
        {
            HideSelf();
            return;
        }

        _blessing = blessing;
        ShowPhrases(phrases);
        BindTextFormat(Need<Text>("Root/Window/Content"), "SendBlessStrFormat",
            RelationOf(blessing), Text.Escape(blessing.Name), blessing.Milestone, blessing.BlessValue,
            award.sendAwardCount, gifts.SentBlessings);
    }

    protected override void OnInit()
    {
        _phrases = new(Need("BlessItem"), Need("BlessItems"));
        BindButton(Need<Button>("BtnSend"), OnClickSendBtn);
        BindButton(Need<Button>("BtnCancel"), HideSelf);
        BindButton(Need<Button>("Root"), HideSelf, ButtonAniType.none);
    }

    private static string RelationOf(BlessingRecordItem blessing)
    {
        var bonds = ObjectManager.mRole?.Get<Mentoring>().masterApprenticeReccord;
        // A blessing for a level uses the word for a friend, even for a master or an apprentice.
        // Bonds count just for the other types.
        return TextManager.GetUIString(blessing.Type == BlessingRecordItem.LevelType ? "FriendPanel_Title"
            : bonds?.IsApprentice(blessing.Name) == true ? "StrApprenrice"
            : bonds?.IsMyMaster(blessing.Name) == true ? "StrMaster"
            : "FriendPanel_Title");
    }

    private void ShowPhrases(string[] phrases) => _phrases.Show(phrases, (node, textKey) =>
    {
        node.Find("Label")!.GetComponent<Text>()!.Content = TextManager.GetUIString(textKey);
        // The first phrase starts out chosen.
        node.GetComponent<Toggle>()!.IsOn = textKey == phrases[0];
    });

    private void OnClickSendBtn()
    {
        // Looked up now, as the row may have moved while the window was open.
        if (_blessing is { } blessing && ObjectManager.mRole?.Get<Gifts>() is { } gifts)
            Gifts.OnLogicSendBless(gifts.sendBlessingRecordData.GetDataIndex(blessing));
        HideSelf();
    }
}
