/*
 * Holds the three records about masters and apprentices and passes each to Mirror when the role
 * enters. It also hears the master and apprentice message, from which it stores the partner and
 * relation of a scene and starts its film.
 */
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master and apprentices.</summary>
public sealed class Mentoring : RoleFeature
{
    public readonly MasterApprenticeReccord masterApprenticeReccord = new();
    public readonly MasterApprenticeFightReccord masterApprenticeFightReccord = new();
    public readonly TopTeacherRecordData onTopTeacherRecordData = new();

    /// <summary>With whom the present scene for master and apprentice is played; empty without one.</summary>
    public string maDialogName { get; set; } = "";

    /// <summary>What the player is in that scene.</summary>
    public CGMARelation maRelation { get; set; }

    public override void OnEnter()
    {
        Mirror(masterApprenticeReccord);
        Mirror(masterApprenticeFightReccord);
        Mirror(onTopTeacherRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, OnReceiveMA);
    }

    private void OnReceiveMA(MessageValues read)
    {
        // Each read takes the next value, so the order must match the message: kind, film number
        // as text, partner, relation. C# evaluates the arguments from left to right.
        if (read.Int() == (int)MessageDefine.SCMasterAprtcMsg.SC_MASTERAPRTC_PLAYER_CG)
            PlayFilm(UtilTools.IntParse(read.Text()), read.WideText(), (CGMARelation)read.Int());
        else
            Unbuilt.Here();
    }

    private void PlayFilm(int film, string partner, CGMARelation relation)
    {
        (maDialogName, maRelation) = (partner, relation);
        // The partner and relation are set before the film starts, and they stay set even if no
        // such film is found.
        if (TemplateManager.GetTemplateData<CGData>()?.Find(film) != null)
            SequenceControl.StarCG(CGMode.LocalCG, film);
    }
}
