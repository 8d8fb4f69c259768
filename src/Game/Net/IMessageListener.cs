namespace Logics;

/// <summary>Receives the messages of some modules; usually a screen.</summary>
public interface IMessageListener : IListener
{
    /// <summary>The bits of the modules listened to.</summary>
    ModuleEnum ModuleEnum { get; }

    void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable);
}
