namespace Orrin.Client.Units;

/// <summary>Who gets the room where two plates meet: the earlier one.</summary>
internal enum PlateRank
{
    Speaks,

    /// <summary>The player has chosen it, or hunts it. His own name he knows.</summary>
    Sought,
    Own,

    /// <summary>Offers a quest, or belongs to the player's team.</summary>
    Matters,
    Common,

    /// <summary>A partner, who walks beside his player and would hide the player's name.</summary>
    Company,
}

/// <summary>
/// The room that a plate asks for on the screen. Where two would cover one another only one shows, and none shows from too far away: a
/// crowd stays readable, and whoever comes near is named.
/// </summary>
internal sealed class PlateClaim
{
    /// <summary>
    /// A plate that has given way returns only with this much room around it, which has stayed free for a while; so nothing flickers.
    /// </summary>
    private const float RoomToReturn = 4;
    private const double FreeFor = 0.3;

    /// <summary>One that shows counts as so much nearer, so that two side by side don't take turns.</summary>
    private const float Incumbency = 0.92f;

    /// <summary>So many names at once are read; more would hide the faces of a crowd.</summary>
    private const int MostCommon = 12;

    private double _wait;

    /// <summary>The name and what belongs to it, on the canvas.</summary>
    public Rect Lines { get; set; }

    /// <summary>What its bearer says; without width while he is silent.</summary>
    public Rect Bubble { get; set; }

    public PlateRank Rank { get; set; }

    /// <summary>From the camera, in metres.</summary>
    public float Distance { get; set; }

    /// <summary>How far away it is still read; 0 when its head isn't seen at all.</summary>
    public float Reach { get; set; }

    public bool IsGranted { get; private set; }

    /// <summary>It would lie under buttons.</summary>
    public bool IsCovered { get; private set; }

    private float Order => IsGranted ? Distance * Incumbency : Distance;

    /// <summary>Decides for all, and leaves the list in the order of their rights.</summary>
    /// <param name="taken">Where buttons lie, which neither names nor speech may touch.</param>
    public static void Settle(List<PlateClaim> claims, List<Rect> taken, double seconds)
    {
        int common = 0;
        claims.Sort(static (one, other) => one.Rank != other.Rank ? one.Rank - other.Rank : one.Order.CompareTo(other.Order));
        for (int i = 0; i < claims.Count; i++)
        {
            var claim = claims[i];
            bool isInReach = claim.Distance < claim.Reach - (claim.IsGranted ? 0 : 1);
            claim.IsCovered = isInReach && claim.LiesOn(taken);
            bool mustWait = isInReach
                && (claim.IsCovered || claim.MeetsOneOf(claims, i) || (claim.Rank >= PlateRank.Common && common >= MostCommon));
            claim._wait = mustWait ? FreeFor : claim._wait - seconds;
            claim.IsGranted = isInReach && claim._wait <= 0;
            if (claim is { IsGranted: true, Rank: >= PlateRank.Common })
                common++;
        }
    }

    /// <summary>For the plate's next owner.</summary>
    public void Forget() => (IsGranted, _wait) = (false, 0);

    /// <summary>Whether two boxes come nearer than a gap.</summary>
    public static bool Meet(Rect one, Rect other, float gap) => one.Width > 0 && other.Width > 0
        && one.X - gap < other.X + other.Width && other.X < one.X + one.Width + gap
        && one.Y - gap < other.Y + other.Height && other.Y < one.Y + one.Height + gap;

    private bool LiesOn(List<Rect> taken)
    {
        foreach (var area in taken)
            if (Covers(area, IsGranted ? 0 : RoomToReturn))
                return true;
        return false;
    }

    private bool MeetsOneOf(List<PlateClaim> claims, int count)
    {
        float gap = IsGranted ? 0 : RoomToReturn;
        for (int i = 0; i < count; i++)
        {
            var other = claims[i];
            if (other.IsGranted && (other.Covers(Lines, gap) || other.Covers(Bubble, gap)))
                return true;
        }

        return false;
    }

    private bool Covers(Rect box, float gap) => Meet(Lines, box, gap) || Meet(Bubble, box, gap);
}
