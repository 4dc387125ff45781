/*
 * Numbers the channels from 0 to 12, with Complex and None apart at 99 and 100. An unset value is
 * therefore Private, not None.
 */
namespace Orrin.Data.Protocol;

/// <summary>The channel of a chat message.</summary>
public enum ChatType
{
    Private = 0,
    Country = 1,
    World = 2,
    System = 3,
    Guild = 4,
    Team = 5,
    Speaker = 6,
    Guild_System = 7,
    Team_System = 8,
    TeamInvite = 9,
    Scene = 10,
    InterAct = 11,
    Cross = 12,
    Complex = 99,
    None = 100,
}
