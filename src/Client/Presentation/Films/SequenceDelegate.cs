using Orrin.Client.Combat;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Presentation;

/// <summary>What the events of films do in the game. A window that has loaded after the film's end goes at once.</summary>
public static class SequenceDelegate
{
    private const int Man = 1;

    private static readonly HashSet<string> s_windows = [];

    /// <summary>Has somebody speak, whom nobody has to answer.</summary>
    public static void ShowDailogPanel(string talkId)
    {
        if (talkId.Length > 0)
            Open<TaskDialoguePanel>(window => window.Play(new() { talkId = talkId, b_Auto = true, isShowCg = true }));
    }

    public static void HideDailogPanel() => UIManager.HidePanel<TaskDialoguePanel>();

    public static void ShowWordPanel(string talkId)
    {
        if (TemplateManager.GetTemplateData<DialogueData>()?.Find(talkId) is { } talk)
            ShowWords(talk.TalkDataList);
    }

    public static void ShowWords(IReadOnlyList<Sentence> sentences) => UIManager.GetPanelScript<CGPanel>()?.StartDialogue(sentences);

    public static void ShowPanel(string panelName, int type, string panelParams)
    {
        if (panelName == nameof(CGShowPanel))
        {
            Open<CGShowPanel>(card => card.Show((CGShowPanel.CGPanelEnum)type, panelParams));
            return;
        }

        s_windows.Add(panelName);
        UIManager.CreatePanel(panelName);
    }

    public static void HidePanel(string panelName)
    {
        s_windows.Remove(panelName);
        UIManager.HidePanel(panelName);
    }

    /// <summary>What a film has opened doesn't outlast it, also where the next one follows at once.</summary>
    public static void HideAll()
    {
        foreach (string window in (string[])[.. s_windows, nameof(CGShowPanel), nameof(TaskDialoguePanel)])
            HidePanel(window);
    }

    public static void PlaySound(bool bSex, IReadOnlyList<string> soundIds) =>
        SoundControl.PlayObjectAudio(SequenceControl.Sequence, Choose(bSex, soundIds), bCGAudio: true);

    public static void StopSound(bool bSex, IReadOnlyList<string> soundIds)
    {
        SoundControl.StopObjectAudio(SequenceControl.Sequence, Choose(bSex, soundIds));
        SoundControl.RecoverBGVolume();
    }

    /// <summary>What an actor's clip shows, as far as it can be seen.</summary>
    public static void PlayEffect(Node actor, ClipEvent news)
    {
        if (PlayEffectContorl.GetEffectInfo(news.Text)?.Effects.ElementAtOrDefault(news.Int) is { type: EffectT.PointEffect } step)
            EffectControl.PlayAttachPointEffect(step.id, actor, AttachmentPoint.Slot.None);
    }

    private static string Choose(bool bSex, IReadOnlyList<string> soundIds) =>
        (bSex && ObjectManager.mRole?.sex != Man ? soundIds.ElementAtOrDefault(1) : soundIds.FirstOrDefault()) ?? "";

    private static void Open<T>(Action<T> call) where T : PanelLogic => UIManager.CreatePanel<T>(window =>
    {
        if (SequenceControl.Sequence == null)
            window.HideSelf();
        else
            call(window);
    });
}
