using Orrin.Client.Messages;

namespace Orrin.Client.Role;

/// <summary>The first fight, which shows how to play.</summary>
public partial class CRoleObject
{
    private const int SkipStartScene = 5;

    /// <summary>Ends the blow that the player is to dodge; null while there is none.</summary>
    public Action? CancelWarningSkillStopAction { get; set; }

    public void SkipBattleGuide() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, SkipStartScene);
}
