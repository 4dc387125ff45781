/*
 * Chooses a face and a hairstyle from a career name and the tailor's physique, and adds both to
 * the model being made. Make sets up a base face for a woman or a man, alters it for the career
 * and passes it to one of three styling methods. Each of these first calls AddHead, which adds the
 * face and returns the hair maker that the style then builds on.
 */
using System.Numerics;
using Orrin.Engine;

namespace Orrin.Packer.Characters;

/// <summary>Faces with their hair.</summary>
public static class Heads
{
    private static readonly Color s_black = Paints.Hex(0x2B2422);

    public static void Make(string career, Tailor tailor)
    {
        bool isWoman = tailor.Physique.IsWoman;
        var face = isWoman
            ? new Face { Skin = Paints.FairSkin, Lips = Paints.Hex(0xC8524E), Stern = 0.05f, Eyes = 1.2f, Jaw = 0.92f, Rouge = 0.35f }
            : new Face { Eyes = 1.08f };
        switch (career)
        {
            case "Vanguard":
                // A woman keeps the base face, while a man gets his own skin, jaw and sternness.
                // The with expression copies the rest, so his Eyes stay at 1.08.
                Soldier(tailor, isWoman ? face : face with { Skin = Paints.Hex(0xE9B58E), Jaw = 1.1f, Stern = 0.3f });
                break;
            case "Recluse":
                Scholar(tailor, face with { Mark = isWoman ? Paints.Hex(0xC03A36) : Color.Clear });
                break;
            // The match is exact, so an unknown or misspelt career gets the Blade style without an
            // error.
            default:
                Blade(tailor, face with { Stern = isWoman ? 0.15f : 0.35f, Iris = isWoman ? Paints.Hex(0x5A2D3A) : Paints.Hex(0x33302E) });
                break;
        }
    }

    private static void Soldier(Tailor tailor, Face face)
    {
        var (head, hair) = AddHead(tailor, face, s_black);
        hair.Cap(line: 0.66f, volume: 0.01f);
        if (tailor.Physique.IsWoman)
        {
            hair.PonyTail(0.46f, 0.05f, Paints.Hex(0xA93A36));
            hair.Ribbons(Paints.Hex(0xA93A36), 0.2f, -0.1f, 0.34f);
            hair.Lock(Bangs(0.015f, 0.062f), 0.015f);
        }
        else
        {
            hair.TopKnot(Paints.Gold, 1.05f, pin: Paints.Gold);
            hair.HeadBand(Paints.Hex(0x8C3430), Paints.Gold, 0.55f);
            hair.Ribbons(Paints.Hex(0x8C3430), 0.12f, -0.098f, 0.3f);
        }
    }

    private static void Scholar(Tailor tailor, Face face)
    {
        var (head, hair) = AddHead(tailor, face, s_black);
        hair.Cap();
        hair.Fall(tailor.Physique.IsWoman ? 0.56f : 0.46f);
        hair.Lock(Temples, 0.014f);
        if (tailor.Physique.IsWoman)
            hair.Loops(Paints.Gold, Paints.Hex(0xD98A8F));
        else
            hair.TopKnot(Paints.Hex(0xBFD3C8), 0.92f, pin: Paints.Hex(0xBFD3C8));
    }

    private static void Blade(Tailor tailor, Face face)
    {
        var (head, hair) = AddHead(tailor, face, Paints.Hex(tailor.Physique.IsWoman ? 0x3A2530 : 0x26262C));
        hair.Cap(volume: 0.013f);
        // Bangs spreads x between its two numbers as the lock comes down: 0.03 and 0.07 give 0.03,
        // 0.042, 0.058, 0.07 and 0.076. The next lock starts across the middle, at -0.012, and is
        // made on one side only.
        hair.Lock(Bangs(0.03f, 0.07f), 0.02f);
        hair.Lock(Bangs(-0.012f, 0.03f), 0.018f, bothSides: false);
        hair.PonyTail(tailor.Physique.IsWoman ? 0.5f : 0.32f, tailor.Physique.IsWoman ? 0.045f : 0.052f, Paints.Hex(0x9B2F2F),
            height: tailor.Physique.IsWoman ? 0.2f : 0.165f);
    }

    /// <summary>
    /// Builds a new array at each read, so a caller that changes its points does not affect other
    /// styles. People.Swordswoman uses this path too, so an edit here also alters her.
    /// </summary>
    internal static Vector3[] Temples => [new(0.02f, 0.2f, 0.07f), new(0.05f, 0.165f, 0.08f), new(0.07f, 0.11f, 0.055f),
        new(0.075f, 0.05f, 0.035f), new(0.073f, -0.02f, 0.04f), new(0.066f, -0.08f, 0.05f)];

    /// <summary>Hair that falls over the brow towards one side.</summary>
    private static Vector3[] Bangs(float from, float to) =>
        [new(from, 0.2f, 0.05f), new(float.Lerp(from, to, 0.3f), 0.178f, 0.085f), new(float.Lerp(from, to, 0.7f), 0.14f, 0.09f),
            new(to, 0.1f, 0.07f), new(to + 0.006f, 0.055f, 0.06f)];

    private static (HeadMaker Head, HairMaker Hair) AddHead(Tailor tailor, Face face, Color color)
    {
        var head = new HeadMaker(tailor, face);
        head.AddFace();
        return (head, new(tailor, head, color));
    }
}
