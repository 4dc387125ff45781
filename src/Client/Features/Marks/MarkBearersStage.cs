using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Units.Stages;

namespace Orrin.Client.Features;

/// <summary>All careers with their marks beside them. The one in front runs in a circle and leaps, and his mark trails behind.</summary>
public sealed class MarkBearersStage : PanelStage
{
    private static readonly (string Model, string Mark)[] s_people =
    [
        ("11", "mark_seal_jade"), ("12", "mark_seal_gold"), ("32", "mark_sword_moon"), ("31", "mark_sword_ember"),
        ("22", "mark_lantern_paper"), ("21", "mark_lantern_lotus"),
    ];

    protected override void BuildWorld() =>
        ModelShelf.Afternoon(new(0, 2.8f, -10), new(0, 1.2f, 0), 37).BaseMask &=
            ~(GameLayer.Mask_UI | GameLayer.Mask_OutUI | GameLayer.Mask_UIModel);

    protected override void Open()
    {
        for (int i = 0; i < s_people.Length; i++)
            Add(i, new((i - ((s_people.Length - 1) / 2f)) * 2.1f, 0, 1));
        Add(2, new(0, 0, -3)).GetOrAddComponent<Leaping>();
    }

    private static Node Add(int person, Vector3 place)
    {
        var (model, mark) = s_people[person];
        Node body = SampleFolk.AddPlayer($"{person}", model, place, (ObjPropDefine.MarkerSkinID, mark)).mVisualTrans!;
        body.EulerAngles = new(0, 180, 0);
        return body;
    }

    private sealed class Leaping : Component
    {
        private const float Radius = 2;
        private const float Speed = 6;
        private const float Height = 3;

        protected override void OnFixedStep()
        {
            float way = (float)World.Clock.Time * Speed / Radius;
            var (sine, cosine) = MathF.SinCos(way);
            Node.Position = new(Radius * sine, Height * MathF.Max(0, MathF.Sin(way * 0.9f)), -3 + (Radius * cosine));
            Node.EulerAngles = new(0, 90 + (way * 180 / MathF.PI), 0);
        }
    }
}
