/*
 * Holds four record tables about the role's mystical books and hands each of them to Mirror when
 * the role enters, so a further table needs both a field and a line in OnEnter.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Growth;

/// <summary>The player's mystical books.</summary>
public sealed class MysticalBooks : RoleFeature
{
    public readonly MysticalBookRecordData mysticalBookRecordData = new();
    public readonly MysticalBookActiveRecordData mysticalBookActiveData = new();
    public readonly MysticalBookBaptiseRecordData mysticalBookBaptiseData = new();
    public readonly MysticalBookBaptiseResultRecordData mysticalBookResultBaptiseData = new();

    public override void OnEnter()
    {
        Mirror(mysticalBookRecordData);
        Mirror(mysticalBookActiveData);
        Mirror(mysticalBookBaptiseData);
        Mirror(mysticalBookResultBaptiseData);
    }
}
