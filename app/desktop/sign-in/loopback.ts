// Listeners on this machine that a browser returns to after a sign-in outside the application.
import { createServer, type ServerResponse } from "node:http";
import { CodeWait } from "./code-wait";
import { resultPage } from "./result-page";
import { PRODUCT_NAME } from "../settings";

/**
 * What a sign-in needs from its listener. Closing it leaves the wait untouched, so the caller has
 * to end that separately.
 */
export interface Loopback {
  redirectUri: string;
  wait: CodeWait;
  close(): void;
}

/**
 * Answers one request. It must end the response on every path, or the browser keeps loading.
 */
type Answer = (path: string, query: URLSearchParams, response: ServerResponse) => void;

const SIGNED_IN = `You can close this tab and return to ${PRODUCT_NAME}.`;
const HTML = "text/html; charset=utf-8";

async function listen(wait: CodeWait, answer: Answer): Promise<Loopback> {
  const server = createServer((request, response) => {
    // request.url has no host, for example /callback?code=1, so one is put before it for parsing.
    // What can't be parsed counts as the path /, which both listeners answer with 404.
    const address = `http://127.0.0.1${request.url}`;
    // A request may name anything, also what is no path.
    const { pathname, searchParams } = new URL(URL.canParse(address) ? address : "http://127.0.0.1");
    answer(pathname, searchParams, response);
  });
  const port = await new Promise<number>((resolve, reject) => {
    // Before the port is open an error rejects the start. Later that promise is already settled,
    // and only failing the wait has an effect.
    server.on("error", (error) => {
      wait.fail(error);
      reject(error);
    });
    server.listen(0, "127.0.0.1", () => {
      const address = server.address();
      resolve(typeof address === "object" && address ? address.port : 0);
    });
  });
  const close = (): void => {
    // Open connections may finish, so the result page still gets out. Idle ones are ended, as they
    // could otherwise hold the server open.
    server.close();
    server.closeIdleConnections();
  };
  return { redirectUri: `http://127.0.0.1:${port}/callback`, wait, close };
}

/** Whatever comes back ends the wait: Google sends the user here once. */
export function startGoogleLoopback(state: string, limit: number): Promise<Loopback> {
  const wait = new CodeWait(limit, "Google sign-in timed out (no callback received)");
  return listen(wait, (path, query, response) => {
    if (!path.startsWith("/callback")) {
      response.writeHead(404, { "Content-Type": "text/plain" }).end("Not found");
      return;
    }
    const page = (status: number, title: string, message: string): void => {
      const html = resultPage(title, message, `${title} — ${PRODUCT_NAME}`);
      response.writeHead(status, { "Content-Type": HTML, Connection: "close" }).end(html);
    };
    const refuse = (shown: string, failure: string): void => {
      page(400, "Sign-in failed", shown);
      wait.fail(new Error(failure));
    };
    // An empty description falls back on the error's own code, such as access_denied. The text
    // comes from the query, so it relies on resultPage to escape it.
    const error = query.get("error_description") || query.get("error");
    const code = query.get("code");
    // The parameter's presence decides, so an error without text is refused too.
    if (query.has("error")) return refuse(error ?? "", `Google OAuth error: ${error}`);
    if (!code) return refuse("Missing authorisation code in callback", "Callback missing code parameter");
    if (query.get("state") !== state) return refuse("State mismatch — possible CSRF", "State mismatch");
    // The page is sent before the wait finishes, because finishing lets the caller close the
    // listener.
    page(200, "Signed in", SIGNED_IN);
    wait.finish(code);
  });
}

/** A wrong return leaves the wait as it was: anything on this machine can call the listener. */
export function startPasskeyLoopback(state: string, limit: number): Promise<Loopback> {
  const wait = new CodeWait(limit, "Passkey sign-in timed out. Please try again.");
  return listen(wait, (path, query, response) => {
    // Set before the path is judged, so the 404 carries these headers too. The return address
    // holds a one-time code, which should reach neither a cache nor a referrer. The policy still
    // permits the inline style that resultPage uses.
    response.setHeader("Cache-Control", "no-store");
    response.setHeader("Content-Security-Policy", "default-src 'none'; style-src 'unsafe-inline'");
    response.setHeader("Referrer-Policy", "no-referrer");
    if (path !== "/callback") {
      response.writeHead(404, { "Content-Type": "text/plain; charset=utf-8" }).end("Not found");
      return;
    }
    const page = (status: number, title: string, message: string): void => {
      response.writeHead(status, { "Content-Type": HTML, Connection: "close" }).end(resultPage(title, message));
    };
    const code = query.get("code") ?? "";
    // A missing code has become an empty string, which fails the pattern like any malformed one.
    if (!/^[0-9a-f]{64}$/.test(code) || query.get("state") !== state)
      return page(400, "Sign-in failed", "The secure return link was invalid. Please try again.");
    page(200, "Signed in", SIGNED_IN);
    wait.finish(code);
  });
}
