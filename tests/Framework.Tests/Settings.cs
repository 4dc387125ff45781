// The log, the event bus and the timers are the process's, so test classes take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
