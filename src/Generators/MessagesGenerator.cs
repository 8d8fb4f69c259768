using System;
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;

namespace Kelvarin.Generators;

/// <summary>
/// Generates the partial half of every message, record and family declared with its fields (<c>Protocol/Codec/Declarations.cs</c>), each
/// module's tag enum and the routing tables. Conflicting declarations produce an <c>#error</c> that names them.
/// </summary>
[Generator]
public sealed class MessagesGenerator : IIncrementalGenerator
{
    const string Attributes = "NetWorkMsg.";

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var records = Find("RecordAttribute");
        var children = Find("ChildAttribute");
        var replies = Find("ReplyAttribute");
        var plainRequests = Find("RequestAttribute");
        var awaitedRequests = Find("RequestAttribute`1");
        foreach (var found in new[] { records, children, replies, plainRequests, awaitedRequests })
            context.RegisterSourceOutput(
                found, (output, message) => output.AddSource(message.Namespace + "." + message.Name + ".g.cs", message.Source));

        context.RegisterSourceOutput(children.Collect(), WriteFamilies);

        var modules = context.SyntaxProvider.ForAttributeWithMetadataName(Attributes + "RepliesAttribute",
            static (_, _) => true,
            static (found, _) => (found.TargetSymbol.Name, First: (uint)found.Attributes[0].ConstructorArguments[0].Value!)).Collect();
        context.RegisterSourceOutput(replies.Collect().Combine(modules), WriteReplyRoutes);
        context.RegisterSourceOutput(plainRequests.Collect().Combine(awaitedRequests.Collect()),
            static (output, found) => WriteRoutes(output, "_requests", found.Left.AddRange(found.Right), r => r.Id, []));

        IncrementalValuesProvider<MessageSource> Find(string attribute) =>
            context.SyntaxProvider.ForAttributeWithMetadataName(Attributes + attribute,
                static (_, _) => true,
                static (found, _) => MessageSource.Of((INamedTypeSymbol)found.TargetSymbol, found.Attributes[0]));
    }

    static void WriteFamilies(SourceProductionContext output, ImmutableArray<MessageSource> children)
    {
        foreach (var family in children.GroupBy(c => c.Family))
        {
            var root = family.First(c => c.FullName == family.Key);
            var text = new StringBuilder(MessageSource.Header);
            ReportSharedIds(text, family);
            text.Append($$"""
                namespace {{root.Namespace}};

                partial class {{root.Name}}
                {
                    /// <summary>Reads a child id and makes an empty record of its class, whose fields come next.</summary>
                    public static {{root.Name}} New(ref UnPackStream stream)
                    {
                        stream.Read(out uint id);
                        return id switch
                        {

                """);
            foreach (var child in family.OrderBy(c => c.Id)) text.AppendLine($"            {child.Id} => {child.Blank},");
            text.Append($$"""
                            _ => throw new global::System.IO.InvalidDataException($"{{root.Name}} can not find Child {id}"),
                        };
                    }
                }

                """);
            output.AddSource(root.Namespace + "." + root.Name + ".New.g.cs", text.ToString());
        }
    }

    static void WriteReplyRoutes(
        SourceProductionContext output,
        (ImmutableArray<MessageSource> Replies, ImmutableArray<(string Name, uint First)> Modules) found)
    {
        if (found.Modules.IsEmpty) return;
        var firsts = found.Modules.ToDictionary(m => m.Name, m => m.First);
        foreach (var module in found.Replies.GroupBy(r => r.Namespace))
        {
            var tags = module.OrderBy(r => r.Id).Select(r => $"    {r.Name} = {Tag(r)},\n");
            string name = module.First().Module;
            output.AddSource(module.Key + ".Tags.g.cs", $$"""
                namespace {{module.Key}};

                /// <summary>The module's replies and pushes by tag.</summary>
                public enum {{name}}Enum
                {
                {{string.Concat(tags)}}}

                """);
        }
        WriteRoutes(output, "_routes", found.Replies, Tag,
            found.Replies.Where(r => !firsts.ContainsKey(r.Module)).Select(r => $"{r.FullName}: ModuleEnum has no module of that name"));

        uint Tag(MessageSource reply) => reply.Id - (firsts.TryGetValue(reply.Module, out uint first) ? first : 0);
    }

    /// <summary>A table of the messages by id, with gaps where an id has none.</summary>
    static void WriteRoutes(SourceProductionContext output, string table,
        ImmutableArray<MessageSource> messages, Func<MessageSource, uint> tag,
        IEnumerable<string> problems)
    {
        if (messages.IsEmpty) return;
        var text = new StringBuilder(MessageSource.Header);
        ReportSharedIds(text, messages);
        foreach (string problem in problems) text.AppendLine("#error " + problem);
        text.AppendLine($"namespace NetMsg;\n\npartial class Router\n{{\n    static readonly RouteInfo?[] {table} =\n    [");
        uint next = 0;
        foreach (var message in messages.OrderBy(m => m.Id))
        {
            for (; next < message.Id; next++) text.AppendLine("        null,");
            text.AppendLine($"        new(ModuleEnum.{message.Module}, {tag(message)}, static () => {message.Blank}),");
            next = message.Id + 1;
        }
        text.AppendLine("    ];\n}");
        output.AddSource($"NetMsg.Router.{table}.g.cs", text.ToString());
    }

    static void ReportSharedIds(StringBuilder text, IEnumerable<MessageSource> messages)
    {
        foreach (var same in messages.GroupBy(m => m.Id).Where(g => g.Count() > 1))
            text.AppendLine($"#error {string.Join(" and ", same.Select(m => m.FullName))} have the same id {same.Key}; "
                + $"the next free one is {messages.Max(m => m.Id) + 1}");
    }
}
