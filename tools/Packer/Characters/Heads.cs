
namespace Orrin.Packer.Characters;

/// <summary>Faces with their hair.</summary>
public static class Heads
{
    public static void Make(string career, Tailor tailor)
    {
        bool isWoman = tailor.Physique.IsWoman;
        var face = isWoman
            ? new Face { Skin = Paints.FairSkin, Lips = Paints.Hex(0xC8524E), Stern = 0.05f, Eyes = 1.1f, Jaw = 0.9f, Rouge = 0.35f }
            : new Face();
        var head = new HeadMaker(tailor, face);
        head.AddFace();
        var hair = new HairMaker(tailor, head, Paints.Hex(0x2B2422));
        hair.Cap();
        hair.TopKnot(Paints.Gold, isWoman ? 0.9f : 1, pin: Paints.Gold);
        hair.Fall(isWoman ? 0.5f : 0.4f);
        hair.Lock([new(0.03f, 0.19f, 0.085f), new(0.062f, 0.15f, 0.085f), new(0.078f, 0.08f, 0.05f), new(0.08f, 0.01f, 0.035f), new(0.074f, -0.07f, 0.04f)], 0.016f);
    }
}
