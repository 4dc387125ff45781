/*
 * Handles messages about treasure boxes by announcing them to the player or removing an opened box
 * from the scene and the map. The first value selects the case and decides which values follow. A
 * number other than 0, 1 or 2 does nothing.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Quests;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Treasure boxes in the scenes.</summary>
public static partial class ServerCustom
{
    /// <summary>Handles the three messages about treasure boxes: some have appeared, a player has found one, or one was opened.</summary>
    private static void OnSceneBoxesReceived(int id, ValueList args, object? context)
    {
        var message = new MessageValues(args);
        switch (message.Int())
        {
            case 0:
                // The name must be read before the scene, as the arguments are evaluated from left
                // to right. It is escaped so that tags in it show as typed instead of formatting
                // the announcement.
                ShowAnnouncement(TextManager.GetString("scenes_box_sys_info_4", Text.Escape(message.WideText()),
                    MapConfigManager.GetSceneNameInText(message.Int())));
                break;
            case 1:
                ShowAnnouncement(TextManager.GetString("scenes_box_sys_info_3", MapConfigManager.GetSceneNameInText(message.Int())));
                break;
            case 2:
                string box = message.Identity().ToString();
                // The box may not exist on this client, in which case only its entry below is
                // removed.
                ObjectManager.FindObject(box)?.DoAction(ActionName.AC_DIE, 1);
                CheckPosManager.RemoveNpc("", box);
                break;
        }
    }

    private static void ShowAnnouncement(string text)
    {
        // Shown twice, as a passing tip and as a line in the system chat that can be read later.
        SystemText.ShowMsgTips(text, PromptType.Style.OK);
        ChatModule.AddSpeechInfos(ChatType.System, TextManager.GetUIString("Chat_BtnSystem"), text, time: UtilTools.GetTotleSeconds());
    }
}
