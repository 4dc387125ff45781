using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>Where the grass was trodden down lately. It lies down quickly, stays for a moment and comes back slowly.</summary>
internal sealed class Treads
{
    private const float FallSeconds = 0.15f;
    private const float HoldSeconds = 0.4f;
    private const float RiseSeconds = 1.1f;

    /// <summary>Who treads nearer to the last place than this share of the radius keeps that down.</summary>
    private const float Spacing = 0.5f;

    private static readonly string[] s_names = ["_Treads0", "_Treads1", "_Treads2", "_Treads3"];

    private readonly Tread[] _treads = new Tread[4 * s_names.Length];
    private bool _isAnyDown;

    private record struct Tread(Vector3 Place, float Radius, float Age)
    {
        public readonly bool IsOver => Age >= FallSeconds + HoldSeconds + RiseSeconds;

        /// <summary>How far around the place the grass lies now.</summary>
        public readonly float Reach =>
            Radius * Math.Clamp(Math.Min(Age / FallSeconds, 1 - (Age - FallSeconds - HoldSeconds) / RiseSeconds), 0, 1);
    }

    /// <summary>
    /// Treads the grass down. In a crowd, where no more fits in, it stays as it is: better than if it jumped up elsewhere.
    /// </summary>
    public void Add(Vector3 place, float radius)
    {
        int free = -1;
        for (int i = 0; i < _treads.Length; i++)
        {
            ref var tread = ref _treads[i];
            if (tread.Radius == 0)
                free = i;
            else if (Vector3.Distance(tread.Place, place) < radius * Spacing)
            {
                if (tread.Age is > FallSeconds and < FallSeconds + HoldSeconds)
                    tread.Age = FallSeconds;
                return;
            }
        }

        if (free >= 0)
            _treads[free] = new(place, radius, 0);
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

        for (int i = 0; i < s_names.Length; i++)
        {
            var rows = new Matrix4x4();
            for (int row = 0; row < 4; row++)
                rows[row] = new(_treads[4 * i + row].Place, _treads[4 * i + row].Reach);
            foreach (var material in grass)
                material.Set(s_names[i], rows);
        }
    }
}
