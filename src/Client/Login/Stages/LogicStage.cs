namespace Orrin.Client.Login;

/// <summary>A step of a login, or a group of steps.</summary>
public abstract class LogicStage : IUpdater
{
    public virtual void Enter() { }

    public virtual void Exit() { }

    public virtual void Update(int nTick) { }
}

/// <summary>Runs one stage at a time. A change takes effect at the next update.</summary>
public sealed class SequenceStage : LogicStage
{
    private LogicStage? _pRunStage;
    private LogicStage? _pNextStage;
    private bool _bNextStage;

    /// <param name="nextStage">Null to run nothing.</param>
    public void ReplaceStage(LogicStage? nextStage) => (_pNextStage, _bNextStage) = (nextStage, true);

    public override void Enter() => _pRunStage?.Enter();

    public override void Exit()
    {
        _pRunStage?.Exit();
        _pRunStage = _pNextStage = null;
    }

    public override void Update(int nTick)
    {
        if (_bNextStage)
        {
            _bNextStage = false;
            _pRunStage?.Exit();
            (_pRunStage, _pNextStage) = (_pNextStage, null);
            _pRunStage?.Enter();
        }

        _pRunStage?.Update(nTick);
    }
}

/// <summary>Runs any number of stages in parallel. Changes take effect at the next update.</summary>
public sealed class ParallelStage : LogicStage
{
    private readonly List<LogicStage> _pRunList = [];
    private readonly List<LogicStage> _pNewList = [];
    private readonly List<LogicStage> _pRemoveList = [];

    /// <summary>False if the stage is already running, or about to.</summary>
    public bool AddStage(LogicStage newStage)
    {
        if (_pRunList.Contains(newStage) || _pNewList.Contains(newStage))
            return false;
        _pNewList.Add(newStage);
        return true;
    }

    public bool RemoveStage(LogicStage removeStage)
    {
        if (!_pNewList.Remove(removeStage))
            _pRemoveList.Add(removeStage);
        return true;
    }

    public override void Enter() => _pRunList.ForEach(stage => stage.Enter());

    public override void Exit()
    {
        _pRunList.ForEach(stage => stage.Exit());
        _pRunList.Clear();
        _pNewList.Clear();
        _pRemoveList.Clear();
    }

    public override void Update(int nTick)
    {
        foreach (var stage in _pRemoveList)
            if (_pRunList.Remove(stage))
                stage.Exit();
        _pRemoveList.Clear();

        LogicStage[] added = [.. _pNewList];
        _pNewList.Clear();
        foreach (var stage in added)
        {
            stage.Enter();
            _pRunList.Add(stage);
        }

        for (int i = 0; i < _pRunList.Count; i++)
            _pRunList[i].Update(nTick);
    }
}
