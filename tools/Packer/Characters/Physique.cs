using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>The proportions of a person. All people have the same joints, which these numbers place.</summary>
public sealed record Physique
{
    public static Physique Man { get; } = new();

    public static Physique Woman { get; } = new()
    {
        IsWoman = true,
        Height = 1.7f,
        Shoulders = 0.134f,
        Chest = 0.87f,
        Waist = 0.8f,
        Hips = 0.97f,
        Limbs = 0.84f,
        Neck = 0.8f,
    };

    public static Physique Child { get; } =
        new() { Height = 1.16f, Shoulders = 0.15f, Head = 1.42f, Limbs = 1.12f, Chest = 1.02f, Waist = 1.1f, Neck = 0.95f };

    public bool IsWoman { get; init; }

    public float Height { get; init; } = 1.82f;

    /// <summary>From the middle to the shoulder joint, for a person of 1.8 metres.</summary>
    public float Shoulders { get; init; } = 0.163f;

    /// <summary>Girths, 1 for a slim man.</summary>
    public float Chest { get; init; } = 1;
    public float Waist { get; init; } = 1;
    public float Hips { get; init; } = 1;
    public float Limbs { get; init; } = 1;
    public float Neck { get; init; } = 1;

    /// <summary>The head's size relative to that of an adult of the same height.</summary>
    public float Head { get; init; } = 1;

    public float Scale => Height / 1.8f;

    /// <summary>The height of the name above a standing person's feet: over topknots and hats.</summary>
    public float PlateHeight => Height + 0.22f;

    public float HeadScale => Scale * Head * 1.04f;

    /// <summary>The direction of the left arm in the bind pose; the right one mirrors it.</summary>
    public static Vector3 ArmAtRest { get; } = Vector3.Normalize(new(-0.72f, -0.7f, 0.02f));

    public Skeleton MakeSkeleton()
    {
        var skeleton = new Skeleton();
        void Add(string name, string? parent, float x, float y, float z) => skeleton.Add(name, parent, new Vector3(x, y, z) * Scale);
        Add(Joints.Root, null, 0, 0.98f, 0);
        Add(Joints.Pelvis, Joints.Root, 0, 0.98f, 0);
        Add(Joints.Spine, Joints.Pelvis, 0, 1.07f, -0.005f);
        Add(Joints.Chest, Joints.Spine, 0, 1.24f, -0.015f);
        Add(Joints.Neck, Joints.Chest, 0, 1.475f, -0.02f);
        Add(Joints.Head, Joints.Neck, 0, 1.565f, 0);
        skeleton.Add(Joints.Hair, Joints.Head, skeleton[Joints.Head] + new Vector3(0, 0.1f, -0.09f) * HeadScale);
        skeleton.Add(Joints.Hair1, Joints.Hair, skeleton[Joints.Head] + new Vector3(0, -0.07f, -0.115f) * HeadScale);
        skeleton.Add(Joints.Hair2, Joints.Hair1, skeleton[Joints.Head] + new Vector3(0, -0.26f, -0.125f) * HeadScale);
        foreach (var (side, sign) in new[] { ("L", -1), ("R", 1) })
        {
            Add(Joints.Clavicle(side), Joints.Chest, sign * 0.03f, 1.42f, -0.005f);
            var shoulder = new Vector3(sign * Shoulders, 1.411f, -0.015f) * Scale;
            var arm = ArmAtRest with { X = -sign * ArmAtRest.X };
            skeleton.Add(Joints.UpperArm(side), Joints.Clavicle(side), shoulder);
            skeleton.Add(Joints.Forearm(side), Joints.UpperArm(side), shoulder + arm * 0.285f * Scale);
            skeleton.Add(Joints.Hand(side), Joints.Forearm(side), shoulder + arm * 0.535f * Scale);
            skeleton.Add(Joints.Grip(side), Joints.Hand(side),
                skeleton[Joints.Hand(side)] + (arm * 0.092f + new Vector3(-sign * 0.022f, -0.022f, 0)) * Scale);
            skeleton.Add(Joints.Sleeve(side), Joints.Forearm(side), shoulder + arm * 0.48f * Scale);
            Add(Joints.Thigh(side), Joints.Pelvis, sign * 0.09f, 0.93f, 0);
            Add(Joints.Calf(side), Joints.Thigh(side), sign * 0.095f, 0.505f, 0.012f);
            Add(Joints.Foot(side), Joints.Calf(side), sign * 0.1f, 0.085f, -0.015f);
            Add(Joints.Toe(side), Joints.Foot(side), sign * 0.105f, 0.022f, 0.115f);
        }

        foreach (var (name, x, z) in new[] { ("FL", -0.1f, 0.1f), ("FR", 0.1f, 0.1f), ("BL", -0.1f, -0.11f), ("BR", 0.1f, -0.11f) })
        {
            Add(Joints.Skirt(name), Joints.Pelvis, x, 0.95f, z);
            Add(Joints.Skirt1(name), Joints.Skirt(name), x * 1.25f, 0.55f, z * 1.25f);
        }

        return skeleton;
    }
}

/// <summary>The names of joints. "L" and "R" stand for the body's own left and right, "F" and "B" for front and back.</summary>
public static class Joints
{
    public const string Root = "Bip001";
    public const string Pelvis = "Bip001 Pelvis";
    public const string Spine = "Bip001 Spine";
    public const string Chest = "Bip001 Spine1";
    public const string Neck = "Bip001 Neck";
    public const string Neck1 = "Bip001 Neck1";
    public const string Head = "Bip001 Head";
    public const string Tail = "Bip001 Tail";
    public const string Tail1 = "Bip001 Tail1";
    public const string Hair = "Hair";
    public const string Hair1 = "Hair1";
    public const string Hair2 = "Hair2";

    public static string Clavicle(string side) => $"Bip001 {side} Clavicle";

    public static string UpperArm(string side) => $"Bip001 {side} UpperArm";

    public static string Forearm(string side) => $"Bip001 {side} Forearm";

    public static string Hand(string side) => $"Bip001 {side} Hand";

    /// <summary>Rotates the weapon within the fist.</summary>
    public static string Grip(string side) => $"Grip {side}";

    public static string Sleeve(string side) => $"Sleeve {side}";

    public static string Thigh(string side) => $"Bip001 {side} Thigh";

    public static string Calf(string side) => $"Bip001 {side} Calf";

    public static string Foot(string side) => $"Bip001 {side} Foot";

    public static string Toe(string side) => $"Bip001 {side} Toe0";

    /// <summary>A beast's foot: "FL" is the left one in front.</summary>
    public static string Paw(string corner) => $"Paw {corner}";

    public static string Wing(string side) => $"Wing {side}";

    public static string Wing1(string side) => $"Wing {side}1";

    public static string Skirt(string corner) => $"Skirt {corner}";

    public static string Skirt1(string corner) => $"Skirt {corner}1";
}
