using System.Collections;
using System.Globalization;
using System.Text;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Collects what effects cost, by their names, and sends it to a server as one report. Main thread only.</summary>
public sealed class CollectEffectDataManager : Singleton<CollectEffectDataManager>
{
    readonly OrderedDictionary<string, EffectStatEntry> entries = new(StringComparer.Ordinal);

    /// <summary>In the order in which their names first came.</summary>
    public IReadOnlyList<EffectStatEntry> Entries => entries.Values;

    public static void AddSample(string name, double value)
    {
        var entries = Current.entries;
        if (!entries.TryGetValue(name, out var entry))
            entries.Add(name, entry = new EffectStatEntry(name));
        entry.Add(value);
    }

    /// <summary>The samples stay: a later report repeats them.</summary>
    public void UploadReport(string url)
    {
        var time = DateTime.Now;
        var report = new
        {
            device_model = SystemInfo.DeviceModel,
            date = time.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture),
            samples = new Dictionary<string, IReadOnlyList<EffectStatEntry>> { ["effects"] = Entries },
        };
        var form = new WebForm();
        form.AddField("device", SystemInfo.DeviceModel);
        form.AddField("time", time.ToString("yyyyMMdd HHmmss", CultureInfo.InvariantCulture));
        form.AddField("kind", "effects");
        form.AddFile("report", Encoding.UTF8.GetBytes(JsonHelper.ToJson(report)), "report.dat");
        ClientRoutines.Start(Send(url, form));
    }

    static IEnumerator Send(string url, WebForm form)
    {
        var request = WebRequest.Post(url, form);
        yield return request;
        if (request.Error == null)
            ClientLog.Info("The report of the effects is sent.");
        else
            ClientLog.Info("The report of the effects could not be sent: {0}", request.Error);
    }
}
