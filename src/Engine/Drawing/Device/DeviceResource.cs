using System.Threading;

namespace Orrin.Engine.Drawing;

/// <summary>A resource in graphics memory. It is given up when its owner disposes of it, or by the garbage collector.</summary>
internal sealed class DeviceResource(GraphicsDevice device, ResourceKind kind, int id) : IDisposable
{
    private int _id = id;

    ~DeviceResource() => Retire();

    public GraphicsDevice Device => device;

    public int Id => _id;

    public void Dispose()
    {
        Retire();
        GC.SuppressFinalize(this);
    }

    private void Retire()
    {
        int id = Interlocked.Exchange(ref _id, 0);
        if (id != 0)
            device.Retire(kind, id);
    }
}
