/*
 * Declares three events without data, told apart by class alone.
 */
namespace Orrin.Framework.Events;

public class ClientEventConnectBegin : BaseEvent;

public class ClientEventConnectEnd : BaseEvent;

public class ClientEventNetBroken : BaseEvent;
