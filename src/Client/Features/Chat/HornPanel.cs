/*
 * Runs the window inside the chat in which a player writes a horn message. Both the button and
 * Enter lead to Send, which checks countdown, text, silence and the horn in the bag before
 * SendSpeak sends. ChatPanel calls Init once, opens the window with Show, and uses IsShown and the
 * two button properties to route Escape and Enter.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Chat;

/// <summary>Sends a message to all players. Each message uses up a horn.</summary>
[Layout("ChatPanel/SpeakerPanel")]
public sealed class HornPanel : UIBase
{
    private const string HornItem = "Item3220001";

    private string _sendLabel = "";
    private int _shownCooldown = -1;

    public bool IsShown => Node.Active;

    public Button CloseButton => Need<Button>("BtnSpeakerClose");

    public Button SendButton => Need<Button>("BtnSpeakerSend");

    public void Init()
    {
        // The layout's own label is kept, because the countdown overwrites it.
        _sendLabel = Need<Text>("BtnSpeakerSend/Text").Content;
        BindButton("Beside", Hide);
        BindButton("BtnSpeakerClose", Hide);
        BindButton("BtnSpeakerSend", Send);
        Need<InputField>("Input").Submitted.Add(this, _ => Send());
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowHornCount());
    }

    public void Show()
    {
        Node.Active = true;
        ShowHornCount();
        Need<InputField>("Input").Focus();
    }

    protected override void OnFrame()
    {
        int seconds = ChatModule.GetTimeDown(ChatType.Speaker);
        if (seconds == _shownCooldown)
            return;
        _shownCooldown = seconds;
        // At 0 the button is still locked; only a negative value frees it and brings the label
        // back.
        SendButton.Usable = seconds < 0;
        Need<Text>("BtnSpeakerSend/Text").Content = seconds < 0 ? _sendLabel : $"({seconds}s)";
    }

    private void Hide() => Node.Active = false;

    private void ShowHornCount()
    {
        // The bag also changes while the window is hidden. Show activates the node first, so its
        // own call passes this check.
        if (IsShown && ObjectManager.mRole is { } role)
            BindText("speakerItemNum", UtilTools.BuildConsumeString(role.Get<Bag>().GetItemCountByItemId(HornItem), 1));
    }

    private void Send()
    {
        // Enter in the input doesn't go through the button, so a locked button alone wouldn't stop
        // it.
        if (ChatModule.GetTimeDown(ChatType.Speaker) >= 0)
            return;
        if (Need<InputField>("Input").Text.Trim().Length == 0)
            ShowTipText("GuildInfoPanel_Err_WordLess");
        else if (ObjectManager.mRole?.IntOf(ObjPropDefine.SilenceTick, 0) >= 1)
            ShowTipText("ChatSilence");
        else if (ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(HornItem, 1, jumpTo: true, SendSpeak) == true)
            SendSpeak();
    }

    private void SendSpeak()
    {
        // Escaped so that typed tags arrive as plain text, then filtered.
        string text = Engine.Windows.Text.Escape(Need<InputField>("Input").Text);
        FilterManager.FilterWords(ref text);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CHAT, ChatType.Speaker,
            MessageDefine.ChatContentType.Text, WideStr.Make(text));
        // Starts with the sending, without waiting for an answer of the server.
        ChatModule.StartSendTimeDown(ChatType.Speaker);
        Need<InputField>("Input").Text = "";
        Hide();
    }
}
