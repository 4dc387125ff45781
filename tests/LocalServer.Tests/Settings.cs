// The event bus and the protocol's tables are the process's, so test classes take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
