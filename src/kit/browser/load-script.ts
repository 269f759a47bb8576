/** How long an outside service may take, in milliseconds. Behind some firewalls one never answers. */
export const SERVICE_DEADLINE_MS = 15_000;

const loads = new WeakMap<HTMLScriptElement, Promise<HTMLScriptElement>>();

interface ScriptOptions {
  id?: string;
  /** Whether what the script brings is there. It is asked before, and again after it has run. */
  isReady?: () => boolean;
  referrerPolicy?: ReferrerPolicy;
}

/** Adds an outside script to the page, once for all callers. One that fails is taken out, so the next call tries again. */
export function loadScript(src: string, options: ScriptOptions = {}): Promise<HTMLScriptElement> {
  const { id, isReady, referrerPolicy } = options;
  const present = [...document.scripts].find((each) => each.getAttribute("src") === src);
  const script = present ?? Object.assign(document.createElement("script"), { async: true, src }, id && { id });
  if (isReady?.()) return Promise.resolve(script);
  if (referrerPolicy) script.referrerPolicy = referrerPolicy;
  const load =
    loads.get(script) ??
    new Promise((resolve, reject) => {
      function fail() {
        script.remove();
        // The query may hold a key.
        reject(new Error(`Failed to load script: ${src.replace(/[?&]key=[^&]*/, "")}`));
      }
      const timer = setTimeout(fail, SERVICE_DEADLINE_MS);
      script.addEventListener("load", () => {
        clearTimeout(timer);
        if (isReady?.() ?? true) resolve(script);
        else fail();
      });
      script.addEventListener("error", () => {
        clearTimeout(timer);
        fail();
      });
    });
  loads.set(script, load);
  if (!present) document.head.append(script);
  return load;
}
