/*
 * Lists the current calls for help and lets the player answer, refuse or mute them. HelperPanel
 * takes the calls from the role's HelpCalls on opening and gives each HelperItem row one caller
 * and a callback into Help, which hands the caller to HelpCalls.GoTo. Closing runs
 * HelpCalls.ShowTip, which decides from the remaining calls and the mute flag whether the main
 * window's button returns. Changes to either must therefore come before HideSelf.
 */
using Orrin.Client.MainView.Maps;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Social;

/// <summary>The list of calls for help. The player can go to a caller.</summary>
public sealed class HelperPanel : PanelLogic
{
    [NodeName]
    private const string List = "HelperModule/Root/HelperList/List";

    protected override void OnInit()
    {
        CreateRowPool<HelperItem>(Need("HelperItem"));
        BindButton("CloseBtn", HideSelf);
        BindButton(Need<Button>("Refuse"), () =>
        {
            ObjectManager.mRole?.Get<HelpCalls>().ClearAllHelperInfo();
            HideSelf();
        });
        // Mutes calls without clearing the list: CallHelp then drops new ones and ShowTip keeps
        // the button hidden.
        BindButton(Need<Button>("NoTip"), () =>
        {
            if (ObjectManager.mRole?.Get<HelpCalls>() is { } calls)
                calls.ShowHelpTip = false;
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // Copied because GetHelperInfo returns the live list, which shrinks or grows as calls
        // expire or arrive; the rows' indexes must keep meaning the same callers. Without a role
        // the list is empty.
        HelperData[] callers = [.. ObjectManager.mRole?.Get<HelpCalls>().GetHelperInfo() ?? []];
        ShowRowsFromStart<HelperItem>(Need<RecyclingList>(List), callers.Length,
            (row, index) => row.Show(callers[index], () => Help(callers[index])));
    }

    /// <summary>The click that opened this window has hidden the main window's button for calls.</summary>
    protected override void OnClose(bool forceClose) => ObjectManager.mRole?.Get<HelpCalls>().ShowTip();

    /// <summary>Goes to a caller. A role that fights in a group, or is in a closed scene, gets a notice instead.</summary>
    private void Help(HelperData caller)
    {
        // The pattern also fails for a missing role, which then gets the notice too. Melee battles
        // are exempt from the scene limit but not from the group check.
        if ((GameSceneManager.sceneID > GameSceneManager.LastOpenScene && GameSceneManager.mode != SceneMode.MeleeBattle)
            || ObjectManager.mRole is not { groupID: < 0 })
            SystemText.ShowMsgTips(TextManager.GetUIString("CallHelp_Tip2"), PromptType.Style.FAILED);
        else
            ObjectManager.mRole?.Get<HelpCalls>().GoTo(caller);
        HideSelf();
    }
}

/// <summary>A call for help in the list.</summary>
[Layout("HelperPanel/HelperItem")]
public sealed class HelperItem : SubPanelLogic
{
    public void Show(HelperData caller, Action help)
    {
        string place = MapConfigManager.GetSceneNameInText(caller.sceneId);
        // The name is escaped so that markup typed into it shows as plain text.
        Need<Text>("Content/InputArea/Text").Content = UtilTools.FormatWith(
            TextManager.GetString(TextOf((CallTypeDefine)caller.type)), Text.Escape(caller.name), place);
        Need<Text>("Name/Name").Content = Text.Escape(caller.name);
        Need<Text>("HeadIcon/LevelBg/Level").Content = $"{caller.level}";
        if (UtilTools.GetSpriteName(caller.job, caller.sex) is { Length: > 0 } head)
            Need<UISprite>("HeadIcon/headBg/icon").spriteName = head;
        BindButton(Need<Button>("OperateBtn"), help);
    }

    /// <summary>
    /// Picks the text key by kind of call. The type is a number cast from the server's message, so
    /// unlisted values take the last text instead of throwing.
    /// </summary>
    private static string TextOf(CallTypeDefine type) => type switch
    {
        CallTypeDefine.CALL_TYPE_NATION_OFFICE => "CallHelpCamp_Text_001",
        CallTypeDefine.CALL_TYPE_GUILD_OFFICE => "CallHelpGuild_Text",
        CallTypeDefine.CALL_TYPE_MASTERAPRTC => "CallHelpMaster_Text",
        CallTypeDefine.CALL_TYPE_SWORN => "CallHelpSwornFriend_Text",
        CallTypeDefine.CALL_TYPE_FRIEND => "CallHelpFriend_Text",
        CallTypeDefine.CALL_TYPE_GUILD_CHAOS_FIGHT => "CallHelpMelee_Text",
        _ => "CallHelpCamp_Text_003",
    };
}
