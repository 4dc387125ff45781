/*
 * Lines up six sample players, each wearing a different mark, and adds a seventh in front that
 * keeps moving, so that the mark's following can be watched. Open places them all through Add, and
 * the moving one also gets the Leaping component, which sets its position and heading anew from
 * the world clock in each fixed step.
 */
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Units.Stages;

namespace Orrin.Client.Features;

/// <summary>All careers with their marks. The player in front runs and jumps in a circle, so that the mark must follow.</summary>
public sealed class MarkBearersStage : PanelStage
{
    private static readonly (string Model, string Mark)[] s_players =
    [
        ("11", "mark_seal_jade"), ("12", "mark_seal_gold"), ("32", "mark_sword_moon"), ("31", "mark_sword_ember"),
        ("22", "mark_lantern_paper"), ("21", "mark_lantern_lotus"),
    ];

    protected override void BuildWorld() =>
        ModelShelf.Afternoon(new(0, 2.8f, -10), new(0, 1.2f, 0), 37).BaseMask &=
            ~(GameLayer.Mask_UI | GameLayer.Mask_OutUI | GameLayer.Mask_UIModel);

    protected override void Open()
    {
        // Centres the row on x = 0: with six players, the first stands at -2.5 * 2.1 = -5.25 and
        // the last at 5.25.
        for (int i = 0; i < s_players.Length; i++)
            Add(i, new((i - ((s_players.Length - 1) / 2f)) * 2.1f, 0, 1));
        Add(2, new(0, 0, -3)).GetOrAddComponent<Leaping>();
    }

    private static Node Add(int index, Vector3 position)
    {
        var (model, mark) = s_players[index];
        Node player = SampleFolk.AddPlayer($"{index}", model, position, (ObjPropDefine.MarkerSkinID, mark)).mVisualTrans!;
        player.EulerAngles = new(0, 180, 0);
        return player;
    }

    private sealed class Leaping : Component
    {
        private const float Radius = 2;
        private const float Speed = 6;
        private const float Height = 3;

        protected override void OnFixedStep()
        {
            // Distance run divided by the radius gives radians: 6 / 2 = 3 per second, so a round
            // takes about 2.1 seconds.
            float angle = (float)World.Clock.Time * Speed / Radius;
            var (sine, cosine) = MathF.SinCos(angle);
            // The negative half of the sine is cut to 0, so that the player runs on the ground
            // between jumps.
            Node.Position = new(Radius * sine, Height * MathF.Max(0, MathF.Sin(angle * 0.9f)), -3 + (Radius * cosine));
            // The yaw follows the tangent: at angle 0 the player moves towards +X and is turned by
            // 90 degrees.
            Node.EulerAngles = new(0, 90 + (angle * 180 / MathF.PI), 0);
        }
    }
}
