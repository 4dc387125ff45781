using Orrin.Data.Protocol;

namespace Orrin.Client.Records;

/// <summary>What the player wears.</summary>
public sealed class RoleEquipDataView() : DataViewListener(DataViewRecordNameDefine.RoleEquipDataViewId);
