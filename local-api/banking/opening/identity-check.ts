// The bank looks at a new account, asks once about it, and opens it when everything is answered.
import { html } from "hono/html";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { inlineScript, outsidePage, readForm } from "../../outside/frame.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { BANK, bankAccounts, bankingBrandFor, toAccountAnswer, type AccountRow } from "../account.ts";
import { addDeskForm, deskInput, deskSelect } from "../desk.ts";
import { authoriseComponents, componentSession } from "../security.ts";
import { bankRefusal, refuseInvalid } from "../wire.ts";
import { checkConsent, type SentConsent } from "../consents.ts";
import { ownedBy } from "./owner.ts";

/**
 * In milliseconds of the world's clock; each review waits this long before its outcome.
 */
export const CHECK_TAKES = 4000;
const COMPONENT = "/_outside/bank/components/kyc";
/**
 * The kinds the desk can choose from. The kind also decides under which field name the financial
 * profile's answer route expects the answer.
 */
const KINDS = ["text", "document", "identity_document", "address", "confirmation"];

interface Question {
  /**
   * Unique only within its request, as numbering starts at q1 each time.
   */
  question_id: string;
  kind: string;
  title: string;
  answered: boolean;
}

/**
 * Rows stay after they are answered. review relies on that: any row for the brand, open or not,
 * means that the bank has already asked.
 */
const requests = table<{ id: string; brandId: string; questions: Question[] }>();

/**
 * A request stays open until its last question is answered; with one of two answered it is still
 * returned whole, the answered question included.
 */
export const openRequestsOf = (world: World, brandId: string) =>
  requests(world).all((each) => each.brandId === brandId && each.questions.some(({ answered }) => !answered));

/**
 * Stores one request and makes the account wait for it. The account's id is the brand's id, which
 * is why it can serve as brandId here.
 */
function ask(world: World, account: AccountRow, asked: [kind: string, title: string][]): void {
  const questions = asked.map(([kind, title], index) => ({
    question_id: `q${index + 1}`,
    kind,
    title,
    answered: false,
  }));
  requests(world).create({ brandId: account.id, questions });
  account.status = "ACTION_REQUIRED";
}

/** Hands the account to the bank, unless it still waits for an answer. */
export function review(world: World, account: AccountRow): void {
  // With several requests open, answering one changes nothing yet; only the call after the last
  // answer goes on.
  if (openRequestsOf(world, account.id).length) return;
  account.status = "SUBMITTED";
  world.clock.after(CHECK_TAKES, () => {
    // If the desk asked something during the wait, the status is ACTION_REQUIRED and this timer
    // leaves the account alone. The answer to that question calls review again.
    if (account.status !== "SUBMITTED") return;
    // The first review finds no request and asks the two questions below. Once they are answered,
    // the next review finds that row and opens the account. A question from the desk counts as
    // well, so after one the standard two aren't asked.
    if (requests(world).all(({ brandId }) => brandId === account.id).length) account.status = "ACTIVE";
    else
      ask(world, account, [
        ["text", "Where will the first money in this account come from?"],
        ["document", "Send a recent bank statement of the business"],
      ]);
  });
}

/**
 * One account for each brand, kept under the brand's id. It starts as CREATED and moves on only
 * when review is called.
 */
export function openAccount(world: World, facts: Omit<AccountRow, "status" | "openedAt">): AccountRow {
  if (bankAccounts(world).find(facts.id)) throw bankRefusal(409, "ACCOUNT_EXISTS", "This brand already has an account");
  return bankAccounts(world).add({ ...facts, status: "CREATED", openedAt: world.now().getTime() });
}

/**
 * Everything is optional because it comes straight from the request body; the route turns missing
 * texts into "" before checking them.
 */
interface SentAccount {
  primary_contact?: { email?: string };
  account_details?: { business_details?: { business_name?: string; business_address?: { country_code?: string } } };
  consent?: SentConsent;
}

export function addIdentityCheck(api: Api): void {
  const { app, world } = api;

  app.post(`${BANK}/account`, async (c) => {
    const brand = ownedBy(c, bankingBrandFor(c));
    // Such a brand gets its account when its financial profile is submitted. This comes before the
    // body is read, so even an empty request gets this answer.
    if (brand.flagEnableFinancialProfiles)
      throw bankRefusal(409, "USE_FINANCIAL_PROFILE", "This brand opens its account with its financial profile");
    const sent = await readAttributes<SentAccount>(c);
    const { business_name: businessName = "", business_address: address } =
      sent.account_details?.business_details ?? {};
    const [email, countryCode] = [sent.primary_contact?.email ?? "", address?.country_code ?? ""];
    refuseInvalid({
      email: !email.includes("@") && "Enter an email address",
      business_name: !businessName && "Required",
    });
    // Checked before the account is created, so a refused consent leaves no account behind and the
    // request can be repeated.
    checkConsent(world, "account", countryCode, sent.consent);
    return c.json(toAccountAnswer(openAccount(world, { id: brand.id, businessName, countryCode, email })), 201);
  });

  app.post(`${BANK}/onboarding-url`, async (c) => {
    const { id } = bankingBrandFor(c);
    // The component works on an existing account, so it has to be created before the address is
    // asked for.
    if (!bankAccounts(world).find(id)) throw bankRefusal(404, "ACCOUNT_NOT_FOUND", "This brand has no account yet");
    return c.json(await authoriseComponents(c, id));
  });

  const framed = (body: unknown) => outsidePage("Identity check", body, { isFramed: true });
  // Gives the titles still to be answered; their order decides the field names a0, a1 and so on. A
  // CREATED account has no stored request yet, so its two questions are fixed here.
  function questionsOf({ id, status }: AccountRow): string[] {
    if (status === "CREATED")
      return ["Registration number of the business", "Passport number of its authorised person"];
    return openRequestsOf(world, id).flatMap(({ questions }) =>
      questions.flatMap((each) => (each.answered ? [] : each.title)),
    );
  }

  // One handler both shows the form and takes it. The account comes from the component's session,
  // not from a field of the form.
  app.on(["GET", "POST"], COMPONENT, async (c) => {
    const account = bankAccounts(world).find(componentSession(c).accountId);
    const asked = account ? questionsOf(account) : [];
    if (!account || asked.length === 0) return c.html(framed(html`<p>The bank needs nothing more from you.</p>`));
    const answers = c.req.method === "POST" ? await readForm(c) : {};
    // A GET has no answers, so it falls through to the form. So does a POST with a blank: with two
    // questions and only a0 filled in, the form comes back empty and nothing is stored.
    if (!asked.every((_, index) => answers[`a${index}`]?.trim())) {
      const fields = asked.map((title, index) => deskInput(title, `a${index}`));
      return c.html(framed(html`<form method="post">${fields}<button>Send to the bank</button></form>`));
    }
    // Only the fact of an answer is kept, not its text. For a CREATED account there is nothing to
    // mark, and review alone moves it on.
    for (const question of openRequestsOf(world, account.id).flatMap(({ questions }) => questions))
      question.answered = true;
    review(world, account);
    // Tells the page around the frame that the answers are in.
    return c.html(framed(inlineScript(`parent.postMessage({ event: "success" }, "*")`)));
  });

  // Only accounts under review can be asked: a CREATED one hasn't reached the bank yet and an
  // ACTIVE one is through. Read afresh at each call, as the statuses change with the clock.
  const beingOpened = () => bankAccounts(world).all(({ status }) => ["SUBMITTED", "ACTION_REQUIRED"].includes(status));
  addDeskForm(api, {
    name: "question",
    title: "Ask about a new account",
    button: "Ask",
    // A function, so that the list of accounts is read when the fields are asked for and not once
    // when the form is added.
    fields: () => [
      deskSelect(
        "New account",
        "brandId",
        beingOpened().map(({ id, businessName }) => [id, businessName]),
      ),
      deskSelect(
        "Kind of answer",
        "kind",
        KINDS.map((kind) => [kind, kind.replace("_", " ")]),
      ),
      deskInput("Question", "title"),
    ],
    submit({ brandId, kind = "text", title = "" }) {
      // Looked up again because the account may have been opened since the form was shown.
      const account = beingOpened().find(({ id }) => id === brandId);
      if (!account) throw new Refusal(404, "No such account is being checked.");
      ask(world, account, [[kind, title]]);
      return `${account.businessName} has been asked.`;
    },
  });
}
