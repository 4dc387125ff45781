using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>An entry of the tracker: a quest or a tip for another activity.</summary>
public abstract class FastTaskInfo : IListener
{
    public const int MainWeight = 99;

    private static int s_serial;

    protected FastTaskInfo(QuestTracker tracker, Node node)
    {
        (Tracker, Node) = (tracker, node);
        var button = node.GetComponent<Button>()!;
        button.Clicked.Clear();
        tracker.BindButton(button, () => (_customAction ?? OnClick)());
    }

    private Action? _customAction;

    /// <summary>Whether it isn't shown any more.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>Later entries have a higher number.</summary>
    public int Serial { get; } = ++s_serial;

    public virtual bool IsFinished => false;

    protected QuestTracker Tracker { get; }

    protected Node Node { get; }

    protected static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>
    /// A higher weight lists an entry earlier. The main quest, one of the tips and finished quests come before all others.
    /// </summary>
    public abstract int GetWeight();

    /// <summary>The default action of a click. <see cref="ChangeBtnAction"/> can replace it.</summary>
    public abstract void OnClick();

    public virtual void OnRefresh(TaskRecordItem row) { }

    /// <param name="action">Null for the default action.</param>
    public void ChangeBtnAction(Action? action) => _customAction = action;

    public virtual void AddCountDown(int seconds) { }

    /// <summary>Restores the default action and removes the countdown.</summary>
    public virtual void Revert() => ChangeBtnAction(null);

    public virtual void OnDestory()
    {
        End();
        if (Node != null)
            Node.Destroy();
    }

    protected void End() => HasEnded = true;

    internal virtual void MoveTo(int index) => Node.SiblingIndex = index;

    protected T Find<T>(string name) where T : Component => Node.FindChild(name)!.GetComponent<T>()!;
}
