namespace Orrin.Framework.Tools;

/// <summary>Hands out waiting tasks, a few in each frame, and calls back for each one in the frame after.</summary>
public class WorkerMachine<T>
{
    public delegate void WorkCallback(params object?[] args);

    private readonly List<TaskInfo> taskList = [];
    private readonly Queue<TaskInfo> workList = [];
    private readonly object?[] _args = new object?[1];
    private int perFrameWorkNum;

    private readonly record struct TaskInfo(T Task, WorkCallback? Callback);

    /// <summary>How many tasks have yet to be handed out.</summary>
    public int Waiting => taskList.Count;

    /// <summary>Sets how many tasks a frame takes.</summary>
    public void Init(int perFrameNum) => perFrameWorkNum = perFrameNum;

    /// <summary>Null is no task. The callback must not keep the array that it gets: the next task comes in the same one.</summary>
    public void AddTask(T? task, WorkCallback? callback)
    {
        if (task is not null)
            taskList.Add(new TaskInfo(task, callback));
    }

    /// <summary>Takes the first such task back, unless it has been handed out.</summary>
    public void DeleteTask(T task)
    {
        int index = taskList.FindIndex(waiting => Equals(waiting.Task, task));
        if (index >= 0)
            taskList.RemoveAt(index);
    }

    /// <summary>Once a frame.</summary>
    public void UpdateWork()
    {
        while (workList.TryDequeue(out TaskInfo done))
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
        int count = Math.Min(perFrameWorkNum, taskList.Count);
        for (int i = 0; i < count; i++)
            workList.Enqueue(taskList[i]);
        taskList.RemoveRange(0, count);
    }

    /// <summary>Forgets all tasks, and hands out none before the next <see cref="Init"/>.</summary>
    public void Release()
    {
        taskList.Clear();
        workList.Clear();
        perFrameWorkNum = 0;
    }
}
