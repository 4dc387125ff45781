/*
 * Turns the events of a cutscene into calls on windows, sounds and effects. Windows opened by name
 * are remembered in a shared set, and SequenceControl calls HideAll when a request ends, before it
 * starts the next one. Dialogues and title cards go through Open, which checks again for a running
 * cutscene once the window exists, since the cutscene may have ended while it loaded.
 */
using Orrin.Client.Combat;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Presentation;

/// <summary>
/// Carries out the events of cutscenes. A dialogue or title card that finishes loading when no cutscene plays is closed at once.
/// </summary>
public static class SequenceDelegate
{
    private const int Male = 1;

    private static readonly HashSet<string> s_openWindows = [];

    /// <summary>Plays a dialogue that goes on by itself.</summary>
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

    /// <summary>
    /// Subtitles need an existing CGPanel; without one the sentences are dropped.
    /// </summary>
    public static void ShowWords(IReadOnlyList<Sentence> sentences) => UIManager.GetPanelScript<CGPanel>()?.StartDialogue(sentences);

    public static void ShowPanel(string panelName, int type, string panelParams)
    {
        // The card alone uses type and panelParams; a window opened by name below ignores both.
        if (panelName == nameof(CGShowPanel))
        {
            Open<CGShowPanel>(card => card.Show((CGShowPanel.CGPanelEnum)type, panelParams));
            return;
        }

        s_openWindows.Add(panelName);
        UIManager.CreatePanel(panelName);
    }

    public static void HidePanel(string panelName)
    {
        s_openWindows.Remove(panelName);
        UIManager.HidePanel(panelName);
    }

    /// <summary>Closes the windows that cutscenes have opened.</summary>
    public static void HideAll()
    {
        // Copied to an array first, because HidePanel removes names from the set. Open records
        // nothing, so its two windows are added by name.
        foreach (string window in (string[])[.. s_openWindows, nameof(CGShowPanel), nameof(TaskDialoguePanel)])
            HidePanel(window);
    }

    public static void PlaySound(bool bSex, IReadOnlyList<string> soundIds) =>
        SoundControl.PlayObjectAudio(SequenceControl.Sequence, Choose(bSex, soundIds), bCGAudio: true);

    public static void StopSound(bool bSex, IReadOnlyList<string> soundIds)
    {
        SoundControl.StopObjectAudio(SequenceControl.Sequence, Choose(bSex, soundIds));
        SoundControl.RecoverBGVolume();
    }

    /// <summary>Plays the effect of an actor's clip event, if it has one.</summary>
    public static void PlayEffect(Node actor, ClipEvent clipEvent)
    {
        if (PlayEffectContorl.GetEffectInfo(clipEvent.Text)?.Effects.ElementAtOrDefault(clipEvent.Int)
            is { type: EffectT.PointEffect } step)
            EffectControl.PlayAttachPointEffect(step.id, actor, AttachmentPoint.Slot.None);
    }

    /// <summary>
    /// With bSex and the ids "a", "b", a role of sex 1 gets "a" and any other "b", as does a
    /// missing role. If the list holds only "a", the second case gives an empty string, not "a".
    /// </summary>
    private static string Choose(bool bSex, IReadOnlyList<string> soundIds) =>
        (bSex && ObjectManager.mRole?.sex != Male ? soundIds.ElementAtOrDefault(1) : soundIds.FirstOrDefault()) ?? "";

    private static void Open<T>(Action<T> call) where T : PanelLogic => UIManager.CreatePanel<T>(window =>
    {
        if (SequenceControl.Sequence == null)
            window.HideSelf();
        else
            call(window);
    });
}
