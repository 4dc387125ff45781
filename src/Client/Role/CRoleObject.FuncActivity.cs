using Orrin.Data.Tables;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Whether a function of the game is open to the player.</summary>
    /// <param name="showTip">Tells the player why not.</param>
    public bool CheckFuncActivity(FuncType funcType, bool showTip) => Unbuilt.Here(true);

    /// <summary>Whether a function opens with the game, and not from the start.</summary>
    public bool IsContainFuncType(FuncType funcType) => Unbuilt.Here(false);

    /// <summary>Whether the function behind a window is open to the player, who is told if not.</summary>
    public bool CheckFuncActivityByPanelName(string panelName) => Unbuilt.Here(true);

    public FuncActivityTpl? GetFATByFuncType(FuncType type) => Unbuilt.Here<FuncActivityTpl?>(null);
}
