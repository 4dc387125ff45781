// Games share the process's singletons, so test classes take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
