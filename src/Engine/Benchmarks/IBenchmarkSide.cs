using System.Numerics;

namespace Orrin.Engine.Benchmarks;

internal enum ScenePart
{
    Ground,
    Units,
    Characters,
    Widgets,
}

/// <summary>One of the two ways to draw the reference scene.</summary>
internal interface IBenchmarkSide : IDisposable
{
    int CallCount { get; }

    void Show(ScenePart part, bool shown);

    void DrawFrame(float time);
}

/// <summary>The camera and the positions that both sides use. Everything is in view.</summary>
internal static class BenchmarkView
{
    public const float FieldOfView = 60;
    public const float BoneStep = 1.8f / (ReferenceScene.BonesPerCharacter - 1);

    public static readonly Vector3 Eye = new(0, 110, -230);

    public static Rect Window(int window) => new(window % 10 * 124 - 620, window / 10 * 130 - 320, 120, 126);

    public static Rect Quad(Rect window, int number, int frame) =>
        new(window.X + number % 12 * 10, window.Y + number / 12 * 10 + frame % 3, 9, 9);
}
