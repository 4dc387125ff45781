namespace Orrin.Framework.Tools;

/// <summary>Limits the tasks per frame: it takes a few waiting tasks in each frame, and calls their callbacks in the next.</summary>
public class WorkerMachine<T>
{
    public delegate void WorkCallback(params object?[] args);

    private readonly List<TaskInfo> _taskList = [];
    private readonly Queue<TaskInfo> _workList = [];
    private readonly object?[] _args = new object?[1];
    private int _perFrameWorkNum;

    private readonly record struct TaskInfo(T Task, WorkCallback? Callback);

    /// <summary>The number of waiting tasks.</summary>
    public int Waiting => _taskList.Count;

    /// <summary>Sets how many tasks a frame takes.</summary>
    public void Init(int perFrameNum) => _perFrameWorkNum = perFrameNum;

    /// <summary>Adds a task, but ignores null. The callback must not keep its argument array, which is reused for the next task.</summary>
    public void AddTask(T? task, WorkCallback? callback)
    {
        if (task is not null)
            _taskList.Add(new TaskInfo(task, callback));
    }

    /// <summary>Removes the first equal task that is still waiting.</summary>
    public void DeleteTask(T task)
    {
        int index = _taskList.FindIndex(waiting => Equals(waiting.Task, task));
        if (index >= 0)
            _taskList.RemoveAt(index);
    }

    /// <summary>Finishes the tasks of the last frame and takes the next ones. Call it once per frame.</summary>
    public void UpdateWork()
    {
        while (_workList.TryDequeue(out TaskInfo done))
        {
            try
            {
                _args[0] = done.Task;
                done.Callback?.Invoke(_args);
            }
            catch (Exception error)
            {
                LogSystem.LogErrorFormat("[WorkerMachine] exception:{0}", error);
            }
        }

        _args[0] = null;
        int count = Math.Min(_perFrameWorkNum, _taskList.Count);
        for (int i = 0; i < count; i++)
            _workList.Enqueue(_taskList[i]);
        _taskList.RemoveRange(0, count);
    }

    /// <summary>Removes all tasks, and takes none until the next <see cref="Init"/>.</summary>
    public void Release()
    {
        _taskList.Clear();
        _workList.Clear();
        _perFrameWorkNum = 0;
    }
}
