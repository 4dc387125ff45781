using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Presentation;

/// <summary>Something that a film does at a moment. Its events are components of its node, in the order of time.</summary>
public abstract class SequenceEvent : Component
{
    /// <summary>In seconds from the film's start.</summary>
    public float Time { get; set; }

    internal abstract void Tell();
}

/// <summary>Somebody speaks in the window of talks, or has spoken.</summary>
public sealed class VisibleDialogEvent : SequenceEvent
{
    public bool bShow { get; set; } = true;

    /// <summary>A row of the table of dialogues.</summary>
    public string talkId { get; set; } = "";

    internal override void Tell()
    {
        if (bShow)
            SequenceDelegate.ShowDailogPanel(talkId);
        else
            SequenceDelegate.HideDailogPanel();
    }
}

/// <summary>Lines appear below the picture, one after the other.</summary>
public sealed class VisibleWordEvent : SequenceEvent
{
    /// <summary>A row of the table of dialogues; empty for the film's own sentences.</summary>
    public string talkId { get; set; } = "";

    public List<Sentence> Sentences { get; set; } = [];

    internal override void Tell()
    {
        if (Sentences.Count > 0)
            SequenceDelegate.ShowWords(Sentences);
        else
            SequenceDelegate.ShowWordPanel(talkId);
    }
}

/// <summary>A window comes or goes.</summary>
public sealed class VisiblePanelEvent : SequenceEvent
{
    public bool bShow { get; set; } = true;

    public string panelName { get; set; } = "";

    /// <summary>For <see cref="CGShowPanel"/>: the kind of card.</summary>
    public int type { get; set; }

    public string panelParams { get; set; } = "";

    internal override void Tell()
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

    /// <summary>Women hear the second sound.</summary>
    public bool bSex { get; set; }

    public List<string> soundIds { get; set; } = [];

    internal override void Tell()
    {
        if (bPlay)
            SequenceDelegate.PlaySound(bSex, soundIds);
        else
            SequenceDelegate.StopSound(bSex, soundIds);
    }
}

/// <summary>Other music, or the scene's again.</summary>
public sealed class ChangeBGSoundEvent : SequenceEvent
{
    public bool bPlay { get; set; } = true;

    public string soundID { get; set; } = "";

    internal override void Tell()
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

    internal override void Tell() => SequenceControl.PlayVideo(movieName, bClickSkip);
}

/// <summary>An actor does something: a clip of his own, or one that all have.</summary>
public sealed class ActorEvent : SequenceEvent
{
    public string unitName { get; set; } = "";

    /// <summary>The action, or "Run" and "Idle" for the way of his feet.</summary>
    public string Action { get; set; } = "";

    /// <summary>Metres a second, for who runs or walks.</summary>
    public float Speed { get; set; }

    internal override void Tell() => Node.FindBelow(unitName)?.GetComponent<FilmActor>().OrNull()?.Act(Action, Speed);
}
