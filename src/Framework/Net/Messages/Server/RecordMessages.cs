/*
 * Decodes the server's changes to record tables: rows added, a row deleted, cells changed, a table
 * cleared. Each message names its target first, by object flag, object identity and table index in
 * that order. The two that bring cell values derive from DataMessage, whose Load keeps the archive
 * and calls LoadHeader; the values are still unread then and are taken from LoadAr during
 * handling. The other two are complete after Load.
 */
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>New rows in a record table.</summary>
public sealed class MessageServerRecordAddRow : DataMessage<MessageServerRecordAddRow>
{
    /// <summary>One of <see cref="EmObjectFlag"/>.</summary>
    public int ObjectFlag;

    public ObjectID ObjId;

    /// <summary>The table's index in <see cref="RecordTables"/>.</summary>
    public int Index;

    public int RowId;
    public int Rows;

    /// <summary>
    /// Stops after the row count, which leaves the archive at the first value of the new rows.
    /// </summary>
    protected override bool LoadHeader(LoadArchive loadAr)
        => loadAr.ReadInt8(out ObjectFlag)
        && loadAr.ReadObject(out ObjId)
        && loadAr.ReadInt16(out Index)
        && loadAr.ReadInt16(out RowId)
        && loadAr.ReadInt16(out Rows);
}

public sealed class MessageServerRecordDelRow : TMessageBase<MessageServerRecordDelRow>
{
    /// <inheritdoc cref="MessageServerRecordAddRow.ObjectFlag"/>
    public int ObjectFlag;

    public ObjectID ObjId;

    /// <inheritdoc cref="MessageServerRecordAddRow.Index"/>
    public int Index;

    public int RowId;

    /// <summary>
    /// The same start as the header for added rows, but without a row count: one message names one
    /// row.
    /// </summary>
    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadInt8(out ObjectFlag)
        && loadAr.ReadObject(out ObjId)
        && loadAr.ReadInt16(out Index)
        && loadAr.ReadInt16(out RowId);
}

/// <summary>New values for single cells of a record table.</summary>
public sealed class MessageServerRecordGrid : DataMessage<MessageServerRecordGrid>
{
    /// <inheritdoc cref="MessageServerRecordAddRow.ObjectFlag"/>
    public int ObjectFlag;

    public ObjectID ObjId;

    /// <inheritdoc cref="MessageServerRecordAddRow.Index"/>
    public int Index = -1;

    /// <summary>
    /// The last field of the header; the cells themselves are still in LoadAr.
    /// </summary>
    public int Count;

    protected override bool LoadHeader(LoadArchive loadAr)
        => loadAr.ReadInt8(out ObjectFlag)
        && loadAr.ReadObject(out ObjId)
        && loadAr.ReadInt16(out Index)
        && loadAr.ReadInt16(out Count);
}

public sealed class MessageServerRecordClear : TMessageBase<MessageServerRecordClear>
{
    /// <inheritdoc cref="MessageServerRecordAddRow.ObjectFlag"/>
    public int ObjectFlag;

    public ObjectID ObjId;

    /// <inheritdoc cref="MessageServerRecordAddRow.Index"/>
    public int Index = -1;

    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadInt8(out ObjectFlag)
        && loadAr.ReadObject(out ObjId)
        && loadAr.ReadInt16(out Index);
}
