using Orrin.Client.Messages;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

/// <summary>The van that the role guards.</summary>
public partial class CRoleObject
{
    private const string ReadyToClimbEscortTimer = "ReadyToClimbEscort";

    /// <summary>The row of the van; 0 while the role guards none.</summary>
    public int EscortID;

    /// <summary>Its model.</summary>
    public string lastVan = "";

    /// <summary>The one who drove it, once it is free.</summary>
    public CGameObject? EscortNpc;

    /// <summary>The scene in which the van waits; 0 for none.</summary>
    public int escortNPCScene;

    /// <summary>The handler of "EscortID", which the main window also calls when it opens.</summary>
    public void OnPropEscortIDChange(string propName = "")
    {
        Read(ObjPropDefine.PropEscortID, ref EscortID);
        bool isEscorting = EscortID != 0;
        if (isEscorting && TemplateManager.GetTemplateData<EscortData>()?.GetTemplate(EscortID) is { } escort
            && TemplateManager.GetTemplateData<NpcClientData>()?.GetTemplate(escort.EscortNpc) is { } npc)
            lastVan = npc.Resource;

        if (mPlayerMainPanel != null)
            ShowEscort(mPlayerMainPanel, isEscorting);
        if (!isEscorting)
            return;
        HidePanel("EscortPanel");
        HidePanel("GroupEscortPanel");
    }

    /// <summary>Walks to the van and gets on.</summary>
    public void OnFindEscortNPCClick(bool showPrompt) => Unbuilt.Here();

    private static void ShowEscort(MainView.PlayerMainPanel window, bool isEscorting)
    {
        window.RefreshAllInfo();
        if (window.climbEscortBtn != null)
            window.climbEscortBtn.Active = isEscorting;
        if (isEscorting && window.npcBtns.TryGetValue("CallEscort", out Node? call) && call != null)
            call.Active = false;
    }

    private void OnPropEscortStateChange()
    {
        const int Free = 4;
        if (IntOf(ObjPropDefine.PropEscortState, 0) == Free && ObjectManager.FindObject(IdOf("EscortNpc").ToString()) is { } npc)
            EscortNpc = npc;
    }

    /// <summary>Who helps to guard a van gets on again after a change of scene.</summary>
    private void ReadyToClimbEscort()
    {
        if (IsEscortMumber())
            TimerManager.AddTimerRepeat(ReadyToClimbEscortTimer, 0.5, _ => CheckEscortID());
    }

    private void CheckEscortID()
    {
        if (mDataObject is not null && (IntOf(ObjPropDefine.PropEscortID, 0) == 0 || IntOf("AutoGetOn", 0) != 1 || CheckAndFindEscort()))
            TimerManager.Destroy(ReadyToClimbEscortTimer);
    }

    private bool CheckAndFindEscort()
    {
        if (escortNPCScene == 0)
            return false;
        if (escortNPCScene == GameSceneManager.sceneID)
            OnFindEscortNPCClick(false);
        return GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)MessageDefine.C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CANCE_AUTO_GETON);
    }
}
