/**
 * Builds the page that a browser shows at the end of a sign-in. Its texts are escaped on the way
 * in, since they can come from a request's query: a < becomes &lt; and shows as text.
 */
const ESCAPES: Record<string, string> = { "&": "&amp;", "<": "&lt;", ">": "&gt;", '"': "&quot;", "'": "&#39;" };
/**
 * A single pass, so the & of an inserted entity isn't escaped again.
 */
const escaped = (text: string): string => text.replace(/[&<>"']/g, (character) => ESCAPES[character] ?? character);

/** What the browser shows once the sign-in came back to the application. */
export function resultPage(title: string, message: string, documentTitle = title): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escaped(documentTitle)}</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-content: center; padding: 24px; box-sizing: border-box;
    background: #0f1219; color: #f4f2ee; font: 16px/1.5 system-ui, sans-serif; text-align: center }
  h1 { margin: 0 0 8px; font-size: 24px; font-weight: 600 }
  p { margin: 0; color: #a9adb8; max-width: 40ch }
</style>
<h1>${escaped(title)}</h1>
<p>${escaped(message)}</p>
</html>`;
}
