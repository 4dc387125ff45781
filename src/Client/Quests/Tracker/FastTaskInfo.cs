using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>An entry of the tracker: a quest, or a hint at something else to do.</summary>
public abstract class FastTaskInfo : IListener
{
    public const int MainWeight = 99;

    private static int s_serial;

    protected FastTaskInfo(QuestTracker tracker, Node node)
    {
        (Tracker, Node) = (tracker, node);
        var press = node.GetComponent<Button>()!;
        press.Clicked.Clear();
        tracker.BindButton(press, () => (_instead ?? OnClick)());
    }

    private Action? _instead;

    /// <summary>It is no longer in the list.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>Entries of one weight stay in the order in which they came.</summary>
    public int Serial { get; } = ++s_serial;

    public virtual bool IsFinished => false;

    protected QuestTracker Tracker { get; }

    protected Node Node { get; }

    protected static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Heavier entries stand higher.</summary>
    public abstract int GetWeight();

    /// <summary>What a press does, unless <see cref="ChangeBtnAction"/> says otherwise.</summary>
    public abstract void OnClick();

    public virtual void OnRefresh(TaskRecordItem row) { }

    /// <param name="action">Null for what the entry does by itself.</param>
    public void ChangeBtnAction(Action? action) => _instead = action;

    public virtual void AddCountDown(int seconds) { }

    /// <summary>What it was pressed for, and had time for, is over.</summary>
    public virtual void Revert() => ChangeBtnAction(null);

    /// <summary>The entry leaves the list.</summary>
    public virtual void OnDestory()
    {
        End();
        if (Node != null)
            Node.Destroy();
    }

    protected void End() => HasEnded = true;

    internal virtual void MoveTo(int place) => Node.SiblingIndex = place;

    protected T Find<T>(string name) where T : Component => Node.FindChild(name)!.GetComponent<T>()!;
}
