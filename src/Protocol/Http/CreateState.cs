/*
 * Turns the JSON answer into an object whose type is the outcome. UnionFormatter finds the tag,
 * and Variant takes the value behind it, if that kind has one.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Script.AOT.JsonFormatters;

/// <summary>The account service's answer to a new account.</summary>
[JsonConverter(typeof(CreateStateFormatter))]
public interface ICreateState;

public sealed class CreateSuccess : ICreateState;

public sealed class CreateFailed(CreateFailedReason reason) : ICreateState
{
    public CreateFailedReason Reason { get; } = reason;
}

public sealed class CreateClosed(string reason) : ICreateState
{
    public string Reason { get; } = reason;
}

/// <summary>
/// The answer's number is cast straight to this enum, so the order is part of the protocol: 2 is
/// PasswordLenInvalid. Add new members at the end.
/// </summary>
public enum CreateFailedReason { AccountAlreadExists, AccountLenInvalid, PasswordLenInvalid, InvalidIdInfo }

public sealed class CreateStateFormatter : UnionFormatter<ICreateState>
{
    protected override ICreateState? Variant(string tag, ref Utf8JsonReader reader) => tag switch
    {
        "CreateSuccess" => new CreateSuccess(),
        "CreateFailed" => new CreateFailed((CreateFailedReason)NextInt(ref reader)),
        "CreateClosed" => new CreateClosed(NextText(ref reader)),
        _ => null,
    };
}
