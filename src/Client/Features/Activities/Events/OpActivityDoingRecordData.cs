/*
 * Keeps a progress row under its first two numbers, so 12 and 3 give the key "12_3", and
 * GetCurProgress reads the row's later columns afresh on each call.
 */
using System.Text.Json;
using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The player's progress in operator events, by event and goal. Each event has its own table.</summary>
public sealed class OpActivityDoingRecordData()
    : RowRecordData<string, OpActivityDoingRecordItem>("*_ongoing", cols: 1, static row => $"{row.GetInt32(0)}_{row.GetInt32(1)}");

public struct OpActivityDoingRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>The progress by condition. Without a list of conditions, the key is 0.</summary>
    public readonly Dictionary<int, int> GetCurProgress()
    {
        var progress = new Dictionary<int, int>();
        // An invalid row gives an empty dictionary, so callers must allow for a missing key.
        if (!Values.IsValid())
            return progress;
        if (Values.Text(3) is not { Length: > 0 } text)
        {
            progress.Add(0, Values.Int(2));
            return progress;
        }

        try
        {
            using JsonDocument conditions = JsonDocument.Parse(text);
            foreach (JsonProperty condition in conditions.RootElement.EnumerateObject())
            {
                // The value goes through its text, so both 5 and "5" are read as 5. With
                // {"1":5,"x":2} the result holds only 1 = 5 and the other entry is logged. A
                // repeated number keeps its last value.
                if (int.TryParse(condition.Name, out int number) && int.TryParse($"{condition.Value}", out int reached))
                    progress[number] = reached;
                else
                    LogSystem.LogError("A condition of an activity makes no sense: ", condition);
            }
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            LogSystem.LogError("Progress of an activity makes no sense: ", text, " ", fault.Message);
        }
        return progress;
    }
}
