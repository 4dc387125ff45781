// All tests of this process share the event bus and the protocol's tables, so they can't run at the same time.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
