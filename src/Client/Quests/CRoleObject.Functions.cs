using Orrin.Client.Quests;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;

namespace Orrin.Client.Role;

/// <summary>The functions that open to the role, and the hints at what it could do.</summary>
public partial class CRoleObject
{
    /// <summary>Fired with the row of a function that has just opened.</summary>
    public readonly UserDelegate onFunctionOpen = new();

    /// <summary>The function that opens next.</summary>
    public FuncActivityTpl? nextFa;

    /// <summary>Hints anew at what the role could do.</summary>
    public void CreatActivityTip() => Unbuilt.Here();

    private void ListenToFunctions() => onFunctionOpen.AppendCalls(OnFunctionOpen);

    private void IgnoreFunctions() => onFunctionOpen.RemoveCalls(OnFunctionOpen);

    private void OnPropFuncActivityChange()
    {
        SyncFuncActivityState();
        UIManager.GetPanelScript<FuncActivityMapPanel>()?.RefreshFuncMap(false);
    }

    private void OnFunctionOpen(params object?[] args) => Unbuilt.Here();

    /// <summary>Takes the hints off the main window.</summary>
    private void ChangeSceneRemoveActivityTip() => Unbuilt.Here();

    /// <summary>Reads again which functions are open, and which have a reward.</summary>
    private void SyncFuncActivityState() => Unbuilt.Here();
}
