// What the tests need of a browser and happy-dom lacks. First, for the sanitiser, which else cleans the wrong nodes:

const inherited = Object.getOwnPropertyDescriptor(Node.prototype, "nodeName")?.get;
const asking = new WeakSet<Node>();

// It asks `Node` itself for a node's name, which only the node's own class knows.
Object.defineProperty(Node.prototype, "nodeName", {
  configurable: true,
  get(this: Node): unknown {
    if (asking.has(this)) return inherited?.call(this);
    asking.add(this);
    const name = this.nodeName;
    asking.delete(this);
    return name;
  },
});

// And it removes nodes as it walks over them.
Object.getPrototypeOf(document).createNodeIterator = Document.prototype.createNodeIterator = (root: Node) => {
  const seen = new Set<Node>();
  const firstUnseen = (node: Node): Node | undefined =>
    seen.has(node) ? [...node.childNodes].map(firstUnseen).find(Boolean) : node;
  function nextNode(): Node | null {
    const node = firstUnseen(root) ?? null;
    if (node) seen.add(node);
    return node;
  }
  return { nextNode } as NodeIterator;
};

// A browser saves a link's download and stays; happy-dom goes to the file, and takes the following tests with it.
addEventListener("click", (click) => {
  if (click.target instanceof Element && click.target.closest("a[download]")) click.preventDefault();
});

// Without it a page that tells of its failure fails once more, and React then draws nothing in the following tests.
globalThis.reportError ??= console.error;

// Chromium answers with a promise, which an effect must not hand on as its clean-up.
Element.prototype.scrollIntoView = () => Promise.resolve() as unknown as void;
