/*
 * Reads another player's mount from the joined pages, once the base class has them all.
 */
namespace Orrin.Client.Features.Character;

/// <summary>The active mount of another player.</summary>
public sealed class ThirdRoleMountInfo : ThirdRoleData
{
    public MountDataViewObjectItem activeMountData { get; private set; } = new();

    protected override void ToView()
    {
        // Without any row the initial empty item stays. The first column, at index 8, isn't read;
        // the id is at 9.
        if (fullData.GetCount() > Counts + 2)
            activeMountData = new MountDataViewObjectItem
            {
                mountId = fullData.GetString(Counts + 3),
                stepLevel = fullData.GetInt32(Counts + 4),
                rideStar = fullData.GetInt32(Counts + 5)
            };
    }
}
