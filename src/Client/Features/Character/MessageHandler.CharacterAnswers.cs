/*
 * Takes server answers about characters: a confirmed name change closes the name panel, while the
 * other two handlers just call Unbuilt.Here().
 */
using Orrin.Client.Features.Character;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

// Answers and news of the server.
public static partial class MessageHandler
{
    public static void OnSNSCallBack(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgPlayerInfo(int id, ValueList args, object? context) => Unbuilt.Here();

    public static void OnMsgChangeNameCallBack(int id, ValueList args, object? context)
    {
        // The count is tested first, so an empty list never reaches GetInt32.
        if (args.GetCount() > 0 && args.GetInt32(0) == (int)MessageDefine.ChangeNameServerMsg.CHANGE_NAME_SERVERMSG_CHANGE)
            UIManager.HidePanel(UIManager.GetPanelScript<ChangeNamePanel>());
    }
}
