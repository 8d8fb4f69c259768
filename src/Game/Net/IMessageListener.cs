namespace Logics;

/// <summary>A screen, or whatever else follows the messages of some modules.</summary>
public interface IMessageListener : IListener
{
    /// <summary>The bits of the modules listened to.</summary>
    ModuleEnum ModuleEnum { get; }

    void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable);
}
