using Kelvarin.Data;

namespace Kelvarin.Engine;

// Copies of live trees: pools, list rows and windows are all made this way.
partial class SceneObject
{
    /// <summary>
    /// Made at run time by a component of a tree that would make it again: copies of the tree leave it out.
    /// </summary>
    public bool IsTransient { get; set; }

    /// <summary>
    /// Copies the object with all below it. Stored members are copied; those that point into the tree point into the copy, others to
    /// the same things as before; everything else starts fresh. Under an active parent the copy wakes inside this call.
    /// </summary>
    public SceneObject Copy(SceneObject? parent = null, string? name = null)
    {
        if (IsDestroyed) throw new InvalidOperationException($"{Name} is gone and can't be copied");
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
            // The copy may itself stand below what is copied.
            foreach (var child in from._children)
                if (!child.IsTransient && child != _root) Build(child, to, child.Name, child._isActive);
            return to;
        }

        /// <summary>Only when all objects stand, so that each reference finds its stand-in.</summary>
        public void Fill()
        {
            foreach (var (from, to) in _components) StoredType.Copy(from, to, this);
        }

        protected override IStoredReference Resolve(IStoredReference original) => _copies.GetValueOrDefault(original, original);
    }
}
