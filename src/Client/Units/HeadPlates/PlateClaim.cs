namespace Orrin.Client.Units;

/// <summary>The priority when two plates overlap: the first one wins.</summary>
internal enum PlateRank
{
    Speaking,

    /// <summary>Selected or hunted by the player. More important than the player's own name.</summary>
    Target,
    Own,

    /// <summary>Has to do with a quest, or belongs to the player's team.</summary>
    Important,
    Common,

    /// <summary>A partner. It walks beside its player and would hide the player's name.</summary>
    Partner,
}

/// <summary>
/// The area that a plate needs on the screen. Of two overlapping plates only one is shown, and distant ones are hidden, so that crowds
/// stay readable.
/// </summary>
internal sealed class PlateClaim
{
    /// <summary>A hidden plate returns only when this gap around it has been free for a while. This prevents flicker.</summary>
    private const float ReturnGap = 4;
    private const double ReturnSeconds = 0.3;

    /// <summary>Visible plates count as a little nearer, so that two neighbours don't alternate.</summary>
    private const float ShownDistanceFactor = 0.92f;

    /// <summary>More names at once would hide the faces of a crowd.</summary>
    private const int MaxCommonPlates = 12;

    private double _wait;

    /// <summary>The area of the name and the lines around it, on the canvas.</summary>
    public Rect Lines { get; set; }

    /// <summary>The area of the speech bubble; its width is 0 without speech.</summary>
    public Rect Bubble { get; set; }

    public PlateRank Rank { get; set; }

    /// <summary>The distance from the camera in metres.</summary>
    public float Distance { get; set; }

    /// <summary>The distance up to which it is shown; 0 if it can't be shown now.</summary>
    public float ReadDistance { get; set; }

    public bool IsGranted { get; private set; }

    /// <summary>Whether a blocked area keeps it hidden.</summary>
    public bool IsCovered { get; private set; }

    private float Order => IsGranted ? Distance * ShownDistanceFactor : Distance;

    /// <summary>Decides which plates may be shown, and sorts the list by priority.</summary>
    /// <param name="blocked">Areas that neither names nor speech may overlap, such as those of buttons.</param>
    public static void Resolve(List<PlateClaim> claims, List<Rect> blocked, double seconds)
    {
        int common = 0;
        claims.Sort(static (a, b) => a.Rank != b.Rank ? a.Rank - b.Rank : a.Order.CompareTo(b.Order));
        for (int i = 0; i < claims.Count; i++)
        {
            var claim = claims[i];
            bool isNearEnough = claim.Distance < claim.ReadDistance - (claim.IsGranted ? 0 : 1);
            claim.IsCovered = isNearEnough && claim.OverlapsAny(blocked);
            bool mustWait = isNearEnough
                && (claim.IsCovered || claim.OverlapsEarlier(claims, i) || (claim.Rank >= PlateRank.Common && common >= MaxCommonPlates));
            claim._wait = mustWait ? ReturnSeconds : claim._wait - seconds;
            claim.IsGranted = isNearEnough && claim._wait <= 0;
            if (claim is { IsGranted: true, Rank: >= PlateRank.Common })
                common++;
        }
    }

    /// <summary>Resets the claim for the plate's next owner.</summary>
    public void Reset() => (IsGranted, _wait) = (false, 0);

    /// <summary>Whether two rectangles overlap or are closer than a gap.</summary>
    public static bool Overlap(Rect a, Rect b, float gap) => a.Width > 0 && b.Width > 0
        && a.X - gap < b.X + b.Width && b.X < a.X + a.Width + gap
        && a.Y - gap < b.Y + b.Height && b.Y < a.Y + a.Height + gap;

    private bool OverlapsAny(List<Rect> blocked)
    {
        foreach (var area in blocked)
            if (Overlaps(area, IsGranted ? 0 : ReturnGap))
                return true;
        return false;
    }

    private bool OverlapsEarlier(List<PlateClaim> claims, int count)
    {
        float gap = IsGranted ? 0 : ReturnGap;
        for (int i = 0; i < count; i++)
        {
            var other = claims[i];
            if (other.IsGranted && (other.Overlaps(Lines, gap) || other.Overlaps(Bubble, gap)))
                return true;
        }

        return false;
    }

    private bool Overlaps(Rect box, float gap) => Overlap(Lines, box, gap) || Overlap(Bubble, box, gap);
}
