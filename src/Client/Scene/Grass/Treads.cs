using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>The places where grass is trodden down. It falls quickly, stays down for a moment and rises slowly.</summary>
internal sealed class Treads
{
    private const float FallSeconds = 0.15f;
    private const float HoldSeconds = 0.4f;
    private const float RiseSeconds = 1.1f;

    /// <summary>A step that is nearer to an earlier place than this share of the radius adds no new place.</summary>
    private const float SpacingShare = 0.5f;

    private static readonly string[] s_matrixNames = ["_Treads0", "_Treads1", "_Treads2", "_Treads3"];

    private readonly Tread[] _treads = new Tread[4 * s_matrixNames.Length];
    private bool _isAnyDown;

    private record struct Tread(Vector3 Position, float Radius, float Age)
    {
        public readonly bool IsOver => Age >= FallSeconds + HoldSeconds + RiseSeconds;

        public readonly float CurrentRadius =>
            Radius * Math.Clamp(Math.Min(Age / FallSeconds, 1 - (Age - FallSeconds - HoldSeconds) / RiseSeconds), 0, 1);
    }

    /// <summary>Treads the grass down. When all slots are taken, the new place is dropped: moving an old one would be visible.</summary>
    public void Add(Vector3 position, float radius)
    {
        int free = -1;
        for (int i = 0; i < _treads.Length; i++)
        {
            ref var tread = ref _treads[i];
            if (tread.Radius == 0)
                free = i;
            else if (Vector3.Distance(tread.Position, position) < radius * SpacingShare)
            {
                if (tread.Age is > FallSeconds and < FallSeconds + HoldSeconds)
                    tread.Age = FallSeconds;
                return;
            }
        }

        if (free >= 0)
            _treads[free] = new(position, radius, 0);
        _isAnyDown = true;
    }

    public void Update(float seconds, Material[] grass)
    {
        if (!_isAnyDown)
            return;
        _isAnyDown = false;
        foreach (ref var tread in _treads.AsSpan())
        {
            tread.Age += seconds;
            if (tread.IsOver)
                tread = default;
            _isAnyDown |= tread.Radius > 0;
        }

        for (int i = 0; i < s_matrixNames.Length; i++)
        {
            var rows = new Matrix4x4();
            for (int row = 0; row < 4; row++)
                rows[row] = new(_treads[4 * i + row].Position, _treads[4 * i + row].CurrentRadius);
            foreach (var material in grass)
                material.Set(s_matrixNames[i], rows);
        }
    }
}
