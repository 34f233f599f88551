using Xunit.Sdk;
using Xunit.v3;

// There is one log and one client, and tests count the memory and the open files of their program.
[assembly: Parallelization(Mode = ParallelMode.None)]
