// A browser that translates the page puts a <font> in each text's place, while React goes on with the text that it made:
// what it then removes or inserts before isn't there, and what it changes nobody sees. Firefox has no <font>, but joins
// the texts that stand side by side, and takes the others out.
const translations = new WeakMap<Node, ChildNode>();
const known = new WeakSet<Node>();

export function followTranslation(): void {
  passOverLostTexts();
  let isFollowing = false;
  new MutationObserver((changes) => {
    for (const { removedNodes, addedNodes, previousSibling, nextSibling } of changes)
      for (const text of removedNodes) {
        if (text.nodeType !== Node.TEXT_NODE) continue;
        const around = [...addedNodes, previousSibling, nextSibling];
        const font = around.find((node) => node?.nodeName === "FONT" && !known.has(node));
        if (!font) continue;
        known.add(font);
        translations.set(text, font as ChildNode);
        if (!isFollowing) putBackWhatChanges();
        isFollowing = true;
      }
  }).observe(document, { childList: true, subtree: true });
}

function passOverLostTexts(): void {
  const { prototype } = Node;
  const { removeChild, insertBefore } = prototype;
  const hasLost = (parent: Node, node: Node | null) => node?.nodeType === Node.TEXT_NODE && node.parentNode !== parent;
  prototype.removeChild = function <Child extends Node>(this: Node, child: Child) {
    return hasLost(this, child) ? child : (removeChild.call(this, child) as Child);
  };
  prototype.insertBefore = function <Child extends Node>(this: Node, child: Child, next: Node | null) {
    return insertBefore.call(this, child, hasLost(this, next) ? null : next) as Child;
  };
}

/** The browser then translates it anew, as it does with every text that comes. */
function putBack(text: Node): void {
  const font = translations.get(text);
  if (font?.parentNode) font.replaceWith(text);
}

function putBackWhatChanges(): void {
  const { prototype } = Node;
  for (const name of ["appendChild", "insertBefore", "removeChild"] as const) {
    const change = prototype[name] as (...nodes: Node[]) => Node;
    prototype[name] = function (this: Node, ...nodes: Node[]) {
      nodes.forEach(putBack);
      return change.apply(this, nodes);
    } as never;
  }
  const nodeValue = Object.getOwnPropertyDescriptor(prototype, "nodeValue")!;
  Object.defineProperty(prototype, "nodeValue", {
    ...nodeValue,
    set(this: Node, words: string | null) {
      nodeValue.set!.call(this, words);
      putBack(this);
    },
  });
}
