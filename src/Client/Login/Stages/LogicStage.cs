namespace Orrin.Client.Login;

/// <summary>One step of a login, or several that run together.</summary>
public abstract class LogicStage : IUpdater
{
    public virtual void Enter() { }

    public virtual void Exit() { }

    public virtual void Update(int nTick) { }
}

/// <summary>Runs one stage at a time. A change comes with the next update.</summary>
public sealed class SequenceStage : LogicStage
{
    private LogicStage? m_pRunStage;
    private LogicStage? m_pNextStage;
    private bool m_bNextStage;

    /// <param name="nextStage">Null lets nothing run.</param>
    public void ReplaceStage(LogicStage? nextStage) => (m_pNextStage, m_bNextStage) = (nextStage, true);

    public override void Enter() => m_pRunStage?.Enter();

    public override void Exit()
    {
        m_pRunStage?.Exit();
        m_pRunStage = m_pNextStage = null;
    }

    public override void Update(int nTick)
    {
        if (m_bNextStage)
        {
            m_bNextStage = false;
            m_pRunStage?.Exit();
            (m_pRunStage, m_pNextStage) = (m_pNextStage, null);
            m_pRunStage?.Enter();
        }

        m_pRunStage?.Update(nTick);
    }
}

/// <summary>Runs any number of stages side by side. They come and go with the next update.</summary>
public sealed class ParallelStage : LogicStage
{
    private readonly List<LogicStage> m_pRunList = [];
    private readonly List<LogicStage> m_pNewList = [];
    private readonly List<LogicStage> m_pRemoveList = [];

    /// <summary>False when it runs already, or is about to.</summary>
    public bool AddStage(LogicStage newStage)
    {
        if (m_pRunList.Contains(newStage) || m_pNewList.Contains(newStage))
            return false;
        m_pNewList.Add(newStage);
        return true;
    }

    public bool RemoveStage(LogicStage removeStage)
    {
        if (!m_pNewList.Remove(removeStage))
            m_pRemoveList.Add(removeStage);
        return true;
    }

    public override void Enter() => m_pRunList.ForEach(stage => stage.Enter());

    public override void Exit()
    {
        m_pRunList.ForEach(stage => stage.Exit());
        m_pRunList.Clear();
        m_pNewList.Clear();
        m_pRemoveList.Clear();
    }

    public override void Update(int nTick)
    {
        foreach (var stage in m_pRemoveList)
            if (m_pRunList.Remove(stage))
                stage.Exit();
        m_pRemoveList.Clear();

        LogicStage[] news = [.. m_pNewList];
        m_pNewList.Clear();
        foreach (var stage in news)
        {
            stage.Enter();
            m_pRunList.Add(stage);
        }

        for (int i = 0; i < m_pRunList.Count; i++)
            m_pRunList[i].Update(nTick);
    }
}
