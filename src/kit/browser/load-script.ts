const loads = new WeakMap<HTMLScriptElement, Promise<HTMLScriptElement>>();

/** Adds an outside script to the page, once for all callers. One that fails is taken out, so the next call tries again. */
export function loadScript(src: string, id?: string): Promise<HTMLScriptElement> {
  const present = [...document.scripts].find((each) => each.getAttribute("src") === src);
  const script = present ?? Object.assign(document.createElement("script"), { async: true, src }, id && { id });
  const load =
    loads.get(script) ??
    new Promise((resolve, reject) => {
      script.addEventListener("load", () => resolve(script));
      script.addEventListener("error", () => {
        script.remove();
        // The query may hold a key.
        reject(new Error(`Failed to load script: ${src.replace(/[?&]key=[^&]*/, "")}`));
      });
    });
  loads.set(script, load);
  if (!present) document.head.append(script);
  return load;
}
