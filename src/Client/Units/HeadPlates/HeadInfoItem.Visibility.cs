using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Role;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Visibility and size of the plate.</summary>
public partial class HeadInfoItem
{
    // The distance in metres up to which a name is shown. It grows with the height of its owner, so a hen's name only shows close by.
    // Important names show from afar.
    private const float BaseReadDistance = 7;
    private const float ReadDistancePerMetre = 14;
    private const float ImportantReadDistance = 60;

    /// <summary>Beyond this distance a plate is smaller. It doesn't shrink further, since letters are drawn again for each size.</summary>
    private const float FarDistance = 20;
    private const float FarScale = 0.875f;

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

    /// <summary>The lowest distance up to which the name is shown, whatever the owner's height.</summary>
    private protected virtual float MinReadDistance => 0;

    private protected virtual bool IsImportant =>
        _taskFlagImage != null && _taskFlagImage.Active || obj?.mDynamicUnit is { isTeammate: true } || IsTarget;

    private PlateRank Rank => obj is CRoleObject ? PlateRank.Own
        : IsTarget ? PlateRank.Target
        : IsImportant ? PlateRank.Important
        : obj?.mDynamicUnit is { isPartner: true } ? PlateRank.Partner
        : PlateRank.Common;

    /// <summary>Whether the player has selected or hunts the object.</summary>
    private bool IsTarget => obj != null && ObjectManager.mRole is { } role
        && (obj == CustomSelection.mSelectObj || obj.mstrIdent == role.mstrSelectIdent
            || (obj.Name.Length > 0 && obj.Name == role.Get<Bounties>().chaseName));

    /// <summary>In a crowd, only some players and partners get a model.</summary>
    private bool LacksModel => obj is not (null or CRoleObject) && obj.mFBX == null && obj.mDynamicUnit?.BelongTosPlayer() == true;

    /// <summary>Keeps the speech bubble on the screen, and claims the area that the plate then needs.</summary>
    /// <param name="blocked">Areas with buttons; speech bubbles move aside.</param>
    internal PlateClaim UpdateClaim(Camera mainCamera, Rect screen, List<Rect> blocked)
    {
        if (Head is not { } head || Node.Area is not { } area)
        {
            Claim.ReadDistance = 0;
            return Claim;
        }

        var (foot, scale) = (area.AnchoredPosition, Node.LocalScale.X);
        var bubble = _goTalk != null && _goTalk.Active ? _goTalk.Area!.Size * scale : Vector2.Zero;
        var lines = new Vector2(MaxLineWidth(), area.Height) * scale - bubble with { X = 0 };
        if (bubble != Vector2.Zero)
            foot = KeepBubbleOnScreen(screen, blocked, foot, bubble, lines.Y, scale);
        Claim.Lines = new(foot.X - lines.X / 2, foot.Y, lines.X, lines.Y);
        Claim.Bubble = new(foot.X + _talkShift - bubble.X / 2, foot.Y + lines.Y, bubble.X, bubble.Y);
        Claim.Distance = Vector3.Distance(mainCamera.Node.Position, head.Position);
        Claim.Rank = bubble == Vector2.Zero ? Rank : PlateRank.Speaking;
        float height = head.Position.Y + OffsetOf(head).Y - (obj!.mVisualTrans.OrNull() ?? head).Position.Y;
        Claim.ReadDistance = !head.ActiveInTree || LacksModel || !PlateClaim.Overlap(screen, Claim.Lines, 0) ? 0
            : Math.Max(BaseReadDistance + ReadDistancePerMetre * height,
                obj is CRoleObject || IsImportant ? ImportantReadDistance : MinReadDistance);
        return Claim;
    }

    /// <summary>Fades the plate in or out, and adjusts its size.</summary>
    internal void ApplyClaim(double seconds)
    {
        float step = (float)seconds / FadeSeconds;
        _isFar = Claim.Distance > FarDistance + (_isFar ? -1 : 1);
        float opacity = Claim.ReadDistance == 0 ? 0 : MoveTowards(_opacity, Claim.IsGranted && !IsHiddenInFight ? 1 : 0, step);
        ShowLines(opacity, Claim.ReadDistance > 0 && Claim.Distance < Claim.ReadDistance && !Claim.IsCovered && HasBar);
        float size = MoveTowards(Node.LocalScale.X, _isFar ? FarScale : 1, opacity == 0 ? 1 : step * (1 - FarScale));
        if (size != Node.LocalScale.X)
            Node.LocalScale = new(size, size, 1);
    }

    /// <summary>During fights, only those who speak show their names.</summary>
    private bool IsHiddenInFight => ObjectManager.mRole is { fightState: not 0 } && Claim.Rank != PlateRank.Speaking;

    private bool HasBar => (_redBar != null && _redBar.Active) || (_greenBar != null && _greenBar.Active);

    /// <summary>Sets the opacity of the plate. The health bar can stay fully visible.</summary>
    private void ShowLines(float opacity, bool keepBar)
    {
        _opacity = opacity;
        float plateOpacity = keepBar ? 1 : opacity;
        if (plateOpacity != _fade.Opacity)
            _fade.Opacity = plateOpacity;
        float lines = keepBar ? opacity : 1;
        if (lines == _linesOpacity)
            return;
        _linesOpacity = lines;
        foreach (var line in Node.Children)
            if (line != _redBar && line != _greenBar)
                line.GetOrAddComponent<OpacityGroup>().Opacity = lines;
    }

    /// <summary>
    /// Keeps the speech bubble on the screen: it moves inwards at the sides, and the whole plate moves down at the top. Returns the plate's
    /// new position.
    /// </summary>
    private Vector2 KeepBubbleOnScreen(Rect screen, List<Rect> blocked, Vector2 foot, Vector2 bubble, float height, float scale)
    {
        float width = bubble.X, left = screen.X + TalkMargin, right = screen.Right - TalkMargin;
        var room = new Rect(foot.X - width / 2, foot.Y + height, width, bubble.Y);
        foreach (var area in blocked)
        {
            if (!PlateClaim.Overlap(room, area, TalkMargin))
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

    private float MaxLineWidth()
    {
        float width = 0;
        for (int i = 0; i < Node.ChildCount; i++)
            if (Node.GetChild(i).OrNull() is { Active: true } line && line != _goTalk)
                width = Math.Max(width, line.Area!.Width);
        return width;
    }

    private static float MoveTowards(float value, float target, float step) =>
        MathF.Abs(target - value) <= step ? target : value + MathF.CopySign(step, target - value);
}
