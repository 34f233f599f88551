// The client's folders, log and message buffers are one a process, as in the game.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
