// The log, the texts and the clock are the process's, so test classes take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
