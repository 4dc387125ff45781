using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Presentation;

/// <summary>An event of a cutscene. Events are components of the cutscene's node, in chronological order.</summary>
public abstract class SequenceEvent : Component
{
    /// <summary>In seconds from the cutscene's start.</summary>
    public float Time { get; set; }

    internal abstract void Execute();
}

/// <summary>Opens a dialogue, or closes it.</summary>
public sealed class VisibleDialogEvent : SequenceEvent
{
    public bool bShow { get; set; } = true;

    /// <summary>An id in the table of dialogues.</summary>
    public string talkId { get; set; } = "";

    internal override void Execute()
    {
        if (bShow)
            SequenceDelegate.ShowDailogPanel(talkId);
        else
            SequenceDelegate.HideDailogPanel();
    }
}

/// <summary>Shows subtitles one after the other.</summary>
public sealed class VisibleWordEvent : SequenceEvent
{
    /// <summary>An id in the table of dialogues; empty for the cutscene's own sentences.</summary>
    public string talkId { get; set; } = "";

    public List<Sentence> Sentences { get; set; } = [];

    internal override void Execute()
    {
        if (Sentences.Count > 0)
            SequenceDelegate.ShowWords(Sentences);
        else
            SequenceDelegate.ShowWordPanel(talkId);
    }
}

/// <summary>Opens or closes a window.</summary>
public sealed class VisiblePanelEvent : SequenceEvent
{
    public bool bShow { get; set; } = true;

    public string panelName { get; set; } = "";

    /// <summary>For <see cref="CGShowPanel"/>: the kind of card.</summary>
    public int type { get; set; }

    public string panelParams { get; set; } = "";

    internal override void Execute()
    {
        if (bShow)
            SequenceDelegate.ShowPanel(panelName, type, panelParams);
        else
            SequenceDelegate.HidePanel(panelName);
    }
}

public sealed class SoundEvent : SequenceEvent
{
    public bool bPlay { get; set; } = true;

    /// <summary>Whether female roles hear the second sound instead of the first.</summary>
    public bool bSex { get; set; }

    public List<string> soundIds { get; set; } = [];

    internal override void Execute()
    {
        if (bPlay)
            SequenceDelegate.PlaySound(bSex, soundIds);
        else
            SequenceDelegate.StopSound(bSex, soundIds);
    }
}

/// <summary>Changes the music, or returns to the usual one.</summary>
public sealed class ChangeBGSoundEvent : SequenceEvent
{
    public bool bPlay { get; set; } = true;

    public string soundID { get; set; } = "";

    internal override void Execute()
    {
        if (bPlay)
            SoundControl.PlayMusicBg(soundID);
        else
            ObjectManager.mRole?.PlayBGSound(true);
    }
}

public sealed class PlayMovieEvent : SequenceEvent
{
    public string movieName { get; set; } = "";

    public bool bClickSkip { get; set; }

    internal override void Execute() => SequenceControl.PlayVideo(movieName, bClickSkip);
}

public sealed class ActorEvent : SequenceEvent
{
    public string unitName { get; set; } = "";

    /// <summary>The action; "Run" and "Idle" switch between running and standing.</summary>
    public string Action { get; set; } = "";

    /// <summary>Metres per second while running.</summary>
    public float Speed { get; set; }

    internal override void Execute() => Node.FindBelow(unitName)?.GetComponent<CutsceneActor>().OrNull()?.Act(Action, Speed);
}
