/*
 * Tests three small helpers: KeyedStringDescriptor, which collects named parts and renders them as
 * one text, NamedMethodInvoker, which calls a method registered for a class by name, and
 * ProfileSampler, which records time and memory between a begin and an end call. The tests stand
 * apart and share no instances, but the sampler is static and keeps its samples.
 */
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

public class SmallServicesTests
{
    static KeyedStringDescriptor Descriptor(string? first, string? second, params string[] keys)
    {
        var descriptor = new KeyedStringDescriptor();
        descriptor.SetNames(first, second);
        foreach (var key in keys)
            descriptor.AddEntry(key, key + "-value", null);
        return descriptor;
    }

    [Fact]
    public void A_descriptor_renders_its_parts_in_order()
    {
        var descriptor = Descriptor("", null);
        Assert.Equal("{}", descriptor.Serialize());

        // Keys are rendered in lower case, nulls as empty text, and a repeated key stays as a
        // second entry. The order is fixed, so first leads although it is set last.
        descriptor.AddEntry("Name", "v", "x");
        descriptor.AddEntry("NAME", null, null);
        descriptor.SetThird("3");
        descriptor.SetFirst("1");

        Assert.Equal("{first=1;name[x]=v;name[]=;third=3;}", descriptor.Serialize());
        Assert.Throws<NullReferenceException>(() => descriptor.AddEntry(null!, "", ""));
    }

    [Fact]
    public void Merging_fills_what_the_target_lacks()
    {
        var target = Descriptor("", "mine", "B");
        // Only gaps are filled, and keys match without regard to case: b keeps B-value, a is
        // added, and A then counts as present. Merging with itself or with null changes nothing.
        KeyedStringDescriptor.Merge(target, Descriptor("1", "", "a", "b", "A"));
        KeyedStringDescriptor.Merge(target, target);
        KeyedStringDescriptor.Merge(target, null);

        Assert.Equal("{first=1;b[]=B-value;a[]=a-value;}", target.Serialize());
    }

    class Worker
    {
        public int Calls;

        public void Work() => Calls++;

        public void Fail() => throw new InvalidOperationException("wanted");
    }

    sealed class SpecialWorker : Worker;

    [Fact]
    public void A_registered_method_is_called_on_its_very_class()
    {
        EngineEar.Expect("wanted");
        var invoker = new NamedMethodInvoker();
        var (worker, special) = (new Worker(), new SpecialWorker());
        // The name matches Work without regard to case. Calls is 1 below, so registering Fail
        // afterwards does not displace it. The subclass has no registration of its own, so its
        // call does nothing.
        invoker.Register(typeof(Worker), "work");
        invoker.Register(typeof(Worker), "Fail");

        invoker.Invoke(worker);
        invoker.Invoke(special);
        Assert.Equal((1, 0), (worker.Calls, special.Calls));

        invoker.Register(typeof(SpecialWorker), "Fail");
        // The exception must not leave Invoke; its text is announced to EngineEar at the start.
        invoker.Invoke(special);
    }

    [Fact]
    public void Only_work_that_allocates_is_sampled()
    {
        // The first sample may cost memory of its own, so a throwaway name takes that up and only
        // "idle" is checked.
        foreach (var name in new[] { "first use", "idle" })
        {
            ProfileSampler.BeginSample(name);
            Thread.Sleep(1);
            ProfileSampler.EndSample(name);
        }

        byte[] work = [];
        for (var i = 0; i < 2; i++)
        {
            ProfileSampler.BeginSample("work");
            work = new byte[10_000 * (i + 1)];
            Thread.Sleep(1);
            ProfileSampler.EndSample("work");
        }

        Assert.DoesNotContain(ProfileSampler.Samples, known => known.Name == "idle");
        var sample = ProfileSampler.Samples[^1];
        Assert.Equal(("work", 2), (sample.Name, sample.Count));
        // The largest delta counts, not the sum: 20000 bytes from the second round fit the range,
        // 30000 from both would not. Likewise, the total time of two samples lies between one and
        // two times the longest.
        Assert.InRange(sample.MaxDeltaMemory, work.Length, work.Length + 5000);
        Assert.InRange(sample.TotalTime, sample.MaxDeltaTime, 2 * sample.MaxDeltaTime);
    }
}
