import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { outsidePage, readForm } from "./frame.ts";

export type Consent = "allow" | "decline" | "fail";

interface ConsentPlan {
  /** Below "/_outside/". */
  path: string;
  title: string;
  /** What is asked, with any fields; nothing where the link is no longer valid. */
  question: (c: Context) => unknown;
  /** Usually a redirect to the dashboard. */
  answer: (c: Context, choice: Consent, typed: Record<string, string | undefined>) => Response | Promise<Response>;
}

/** The page on which an outside service asks its user; the third button plays a failure of the service. */
export function addConsentPage({ app }: Api, { path, title, question, answer }: ConsentPlan): void {
  app.on(["GET", "POST"], `/_outside/${path}`, async (c) => {
    const asked = question(c);
    if (!asked) return c.html(outsidePage(title, html`<p class="card">This link is no longer valid.</p>`), 410);
    if (c.req.method === "POST") {
      const { choice, ...typed } = await readForm(c);
      return answer(c, choice === "decline" || choice === "fail" ? choice : "allow", typed);
    }
    const form = html`<form method="post">
      ${asked}
      <div class="row">
        <button name="choice" value="allow">Allow</button>
        <button name="choice" value="decline" class="quiet" formnovalidate>Decline</button>
        <button name="choice" value="fail" class="quiet" formnovalidate>Fail</button>
      </div>
    </form>`;
    return c.html(outsidePage(title, form));
  });
}
