using Kelvarin.Data;

namespace Kelvarin.Engine;

// Cloning of object trees: pools, list rows and windows are all created this way.
partial class SceneObject
{
    /// <summary>Marks an object that a component creates at run time. Copies of the tree skip it.</summary>
    public bool IsTransient { get; set; }

    /// <summary>
    /// Clones the object and its descendants. Stored members are copied, with references into the tree redirected to the copy; all other
    /// members get their defaults. Under an active parent the copy wakes inside this call.
    /// </summary>
    public SceneObject Copy(SceneObject? parent = null, string? name = null)
    {
        if (IsDestroyed) throw new InvalidOperationException($"{Name} is destroyed and can't be copied");
        var copy = new TreeCopy();
        var root = copy.Build(this, parent, name ?? Name, active: false);
        copy.Fill();
        root.RunCreateHooks();
        root.IsActive = _isActive;
        return root;
    }

    sealed class TreeCopy : StoredCopy
    {
        readonly Dictionary<IStoredReference, IStoredReference> _copies = new(ReferenceEqualityComparer.Instance);
        readonly List<(Component From, Component To)> _components = [];
        SceneObject? _root;

        public SceneObject Build(SceneObject from, SceneObject? parent, string name, bool active)
        {
            var to = new SceneObject(from.World, name, parent, active) { Tag = from.Tag, Layer = from.Layer };
            _root ??= to;
            _copies[from] = to;
            foreach (var component in from._components)
            {
                bool isPlainTransform = component.GetType() == typeof(Transform);
                var made = isPlainTransform ? to.Transform : to.Add((Component)StoredType.Of(component).Create());
                _copies[component] = made;
                _components.Add((component, made));
            }
            // The copy may be a descendant of its own source.
            foreach (var child in from._children)
                if (!child.IsTransient && child != _root) Build(child, to, child.Name, child._isActive);
            return to;
        }

        /// <summary>Copies the stored members once all objects exist, so that every reference can be redirected.</summary>
        public void Fill()
        {
            foreach (var (from, to) in _components) StoredType.Copy(from, to, this);
        }

        protected override IStoredReference Resolve(IStoredReference original) => _copies.GetValueOrDefault(original, original);
    }
}
