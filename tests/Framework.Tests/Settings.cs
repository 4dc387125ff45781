// The log, the event bus and the timers are shared by the process, so the test classes run one after the other.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
