using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Role;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Whether the plate is seen among the others, and how large.</summary>
public partial class HeadInfoItem
{
    // A name is read from so far, in metres, and further for each metre that its bearer is tall: a hen is named only from near.
    private const float LeastReach = 7;
    private const float ReachForHeight = 14;
    private const float ReachOfWhoMatters = 60;

    /// <summary>From here on a plate is smaller. There are only two sizes, since letters are drawn anew for each.</summary>
    private const float Far = 20;
    private const float SizeAfar = 0.875f;

    private const float FadeSeconds = 0.15f;
    private const float TalkMargin = 4;

    private OpacityGroup _fade = null!;
    private float _opacity;
    private float _linesOpacity = 1;
    private Node? _redBar;
    private Node? _greenBar;
    private bool _isFar;
    private float _talkShift;

    internal PlateClaim Claim { get; } = new();

    /// <summary>It is read from at least so far, however small its bearer is.</summary>
    private protected virtual float OwnReach => 0;

    private protected virtual bool Matters =>
        _taskFlagImage != null && _taskFlagImage.Active || obj?.mDynamicUnit is { isTeammate: true } || IsTarget;

    private PlateRank Rank => obj is CRoleObject ? PlateRank.Own
        : IsTarget ? PlateRank.Sought
        : Matters ? PlateRank.Matters
        : obj?.mDynamicUnit is { isPartner: true } ? PlateRank.Company
        : PlateRank.Common;

    /// <summary>The player has chosen it, or hunts it.</summary>
    private bool IsTarget => obj != null && ObjectManager.mRole is { } role
        && (obj == CustomSelection.mSelectObj || obj.mstrIdent == role.mstrSelectIdent
            || (obj.Name.Length > 0 && obj.Name == role.Get<Bounties>().chaseName));

    /// <summary>In a crowd only so many people have a body. Their partners are the first to go without.</summary>
    private bool IsLeftOut => obj is not (null or CRoleObject) && obj.mFBX == null && obj.mDynamicUnit?.BelongTosPlayer() == true;

    /// <summary>Says what room it needs where it is now.</summary>
    /// <param name="taken">Where buttons lie: what is said there moves aside.</param>
    internal PlateClaim AskForRoom(Camera mainCamera, Rect screen, List<Rect> taken)
    {
        if (Head is not { } head || Node.Area is not { } area)
        {
            Claim.Reach = 0;
            return Claim;
        }

        var (foot, scale) = (area.AnchoredPosition, Node.LocalScale.X);
        var bubble = _goTalk != null && _goTalk.Active ? _goTalk.Area!.Size * scale : Vector2.Zero;
        var lines = new Vector2(WidthOfLines(), area.Height) * scale - bubble with { X = 0 };
        if (bubble != Vector2.Zero)
            foot = KeepTalkOn(screen, taken, foot, bubble, lines.Y, scale);
        Claim.Lines = new(foot.X - lines.X / 2, foot.Y, lines.X, lines.Y);
        Claim.Bubble = new(foot.X + _talkShift - bubble.X / 2, foot.Y + lines.Y, bubble.X, bubble.Y);
        Claim.Distance = Vector3.Distance(mainCamera.Node.Position, head.Position);
        Claim.Rank = bubble == Vector2.Zero ? Rank : PlateRank.Speaks;
        float height = head.Position.Y + OffsetFrom(head).Y - (obj!.mVisualTrans.OrNull() ?? head).Position.Y;
        Claim.Reach = !head.ActiveInTree || IsLeftOut || !PlateClaim.Meet(screen, Claim.Lines, 0) ? 0
            : Math.Max(LeastReach + ReachForHeight * height, obj is CRoleObject || Matters ? ReachOfWhoMatters : OwnReach);
        return Claim;
    }

    /// <summary>Fades to what it was granted.</summary>
    internal void TakeRoom(double seconds)
    {
        float step = (float)seconds / FadeSeconds;
        _isFar = Claim.Distance > Far + (_isFar ? -1 : 1);
        float opacity = Claim.Reach == 0 ? 0 : Towards(_opacity, Claim.IsGranted && !GivesWay ? 1 : 0, step);
        ShowLines(opacity, Claim.Reach > 0 && Claim.Distance < Claim.Reach && !Claim.IsCovered && HasBar);
        float size = Towards(Node.LocalScale.X, _isFar ? SizeAfar : 1, opacity == 0 ? 1 : step * (1 - SizeAfar));
        if (size != Node.LocalScale.X)
            Node.LocalScale = new(size, size, 1);
    }

    /// <summary>In a fight nobody reads names; who speaks is heard.</summary>
    private bool GivesWay => ObjectManager.mRole is { fightState: not 0 } && Claim.Rank != PlateRank.Speaks;

    private bool HasBar => (_redBar != null && _redBar.Active) || (_greenBar != null && _greenBar.Active);

    /// <summary>In a crowd names give way to each other; the bars of health stay.</summary>
    private void ShowLines(float opacity, bool keepsBar)
    {
        _opacity = opacity;
        float whole = keepsBar ? 1 : opacity;
        if (whole != _fade.Opacity)
            _fade.Opacity = whole;
        float lines = keepsBar ? opacity : 1;
        if (lines == _linesOpacity)
            return;
        _linesOpacity = lines;
        foreach (var line in Node.Children)
            if (line != _redBar && line != _greenBar)
                line.GetOrAddComponent<OpacityGroup>().Opacity = lines;
    }

    /// <summary>
    /// At the sides of the screen the bubble moves inwards; at its top the whole plate comes down. Answers where its foot is then.
    /// </summary>
    private Vector2 KeepTalkOn(Rect screen, List<Rect> taken, Vector2 foot, Vector2 bubble, float height, float scale)
    {
        float width = bubble.X, left = screen.X + TalkMargin, right = screen.Right - TalkMargin;
        var room = new Rect(foot.X - width / 2, foot.Y + height, width, bubble.Y);
        foreach (var area in taken)
        {
            if (!PlateClaim.Meet(room, area, TalkMargin))
                continue;
            if (area.Centre.X < screen.Centre.X)
                left = Math.Max(left, area.Right + TalkMargin);
            else
                right = Math.Min(right, area.X - TalkMargin);
        }

        float middle = right - left < width ? screen.Centre.X : Math.Clamp(foot.X, left + width / 2, right - width / 2);
        float shift = MathF.Round(Math.Clamp(middle - foot.X, -width, width) / scale);
        if (shift * scale != _talkShift)
            _goTalk!.GetComponent<LayoutGroup>()!.Padding = new(shift, 0, -shift, 0);
        _talkShift = shift * scale;

        float top = screen.Y + screen.Height - TalkMargin;
        if (foot.Y < top)
            Node.Area!.AnchoredPosition = foot with { Y = Math.Min(foot.Y, top - Node.Area.Height * scale) };
        return Node.Area!.AnchoredPosition;
    }

    private float WidthOfLines()
    {
        float width = 0;
        for (int i = 0; i < Node.ChildCount; i++)
            if (Node.GetChild(i).OrNull() is { Active: true } line && line != _goTalk)
                width = Math.Max(width, line.Area!.Width);
        return width;
    }

    private static float Towards(float value, float aim, float step) =>
        MathF.Abs(aim - value) <= step ? aim : value + MathF.CopySign(step, aim - value);
}
