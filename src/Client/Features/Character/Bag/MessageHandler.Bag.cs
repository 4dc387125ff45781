/*
 * Sends the request to use items from the bag and handles the server's answers about it. Both
 * directions carry a sub-message id that says which operation is meant, and answers with an id
 * that has no case here are ignored.
 */
using Orrin.Client.Features.Character;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Uses some of a stack in the bag.</summary>
    public static void OnLogicUseItem(string uid, int num) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX,
        (int)MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, uid, num, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);

    /// <summary>The bag was arranged, or something in it was used.</summary>
    public static void OnMsgPackageCallback(int nid, ValueList args, object? context)
    {
        switch ((MessageDefine.PackageUpdateType)args.GetInt32(0))
        {
            case MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE:
                UIManager.GetPanelScript<CharacterMainPanel>()?.OnClearBagCallback();
                ObjectManager.mRole?.OnResetFastUse();
                break;
            case MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM:
                // Argument 3 selects the text: 1 gives ItemTipPanel_UseTip2, other values give
                // ItemTipPanel_UseTip3.
                SystemText.ShowNoneSystemText(TextManager.GetUIString(args.GetInt32(3) == 1 ? "ItemTipPanel_UseTip2" : "ItemTipPanel_UseTip3"), isSystem: true);
                break;
        }
    }
}
