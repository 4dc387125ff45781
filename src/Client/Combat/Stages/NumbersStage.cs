/*
 * Displays fixed amounts directly on the objects, without a cast or a message of damage. Gather
 * sets up the fight and adds the partner and the friend; after that, ShowAll runs once for each
 * round and shows one number on each of them, on each enemy and on the role.
 */
using System.Numerics;
using Orrin.Client.Objects.Stages;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>Shows the numbers of damage and healing again and again: on enemies, a partner, another player and the role itself.</summary>
public sealed class NumbersStage : FightStage
{
    private const int Rounds = 100;
    private const float RoundSeconds = 1;

    private static readonly (EHIT_TYPE Type, string Amount)[] s_onEnemies =
    [
        (EHIT_TYPE.PHY_HIT_TYPE_NORMAL, "1234"), (EHIT_TYPE.PHY_HIT_TYPE_VA, "3702"), (EHIT_TYPE.PHY_HIT_TYPE_MISS, "0"),
        (EHIT_TYPE.PHY_HIT_TYPE_DODGE, "0"),
        (EHIT_TYPE.PHY_HIT_TYPE_GAINT, ""), (EHIT_TYPE.BUFF_HIT_DECHP, "86"),
    ];

    private static readonly (EHIT_TYPE Type, string Amount)[] s_onRole =
        [(EHIT_TYPE.PHY_HIT_TYPE_NORMAL, "75"), (EHIT_TYPE.PHY_HIT_TYPE_VA, "180"), (EHIT_TYPE.PHY_HIT_TYPE_ADDHP, "640"),
            (EHIT_TYPE.PHY_HIT_TYPE_MISS, "0")];

    private CGameObject _partner = null!;
    private CGameObject _friend = null!;

    protected override int Career => 1;

    /// <summary>
    /// One enemy for each entry of s_onEnemies, in a row centred on the role's z: six entries stand
    /// 2.8 apart, from -7 to 7.
    /// </summary>
    protected override Vector3[] EnemyPositions =>
        [.. s_onEnemies.Select(static (_, index) => new Vector3(-4, 0, 2.8f * index - 1.4f * (s_onEnemies.Length - 1)))];

    /// <summary>
    /// The rounds begin at 1 second, after Gather at 0.2 has filled the fields that ShowAll uses.
    /// </summary>
    protected override (float, Action)[] Script =>
        [(0.2f, Gather), .. Enumerable.Range(1, Rounds).Select(round => (round * RoundSeconds, (Action)(() => ShowAll(round))))];

    private static void Show(CGameObject target, EHIT_TYPE type, string amount) =>
        target.DisplayInfo(amount, (int)type, camerShake: false, bPetHit: false);

    private void Gather()
    {
        Begin();
        var role = ObjectManager.mRole!;
        _partner = SampleServer.AddNpc(ObjPropDefine.ScriptPetNpc, "partner_ferryman", role.Position + new Vector3(0.5f, 0, 2.6f));
        _friend = SampleServer.AddPlayer("21", role.Position + new Vector3(0.5f, 0, -2.6f));
    }

    private void ShowAll(int round)
    {
        // Enemy i shows entry i, which works because Begin adds the enemies in the order of their
        // positions.
        for (int i = 0; i < s_onEnemies.Length; i++)
            Show(Enemies[i], s_onEnemies[i].Type, s_onEnemies[i].Amount);
        Show(_partner, EHIT_TYPE.PHY_HIT_TYPE_NORMAL, "52");
        Show(_friend, EHIT_TYPE.PHY_HIT_TYPE_ADDHP, "320");
        // The role shows one entry per round in turn: round 1 shows 180, and round 4 is back at
        // 75.
        var (type, amount) = s_onRole[round % s_onRole.Length];
        Show(ObjectManager.mRole!, type, amount);
    }
}
