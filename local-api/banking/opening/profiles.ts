/*
 * Keeps a brand's details for the bank as a draft, submits them as a bank account and then passes
 * on the bank's questions and their answers. Each route first finds the brand and checks who is
 * asking; saving and submitting also compare the revision the client last saw. Submitting opens
 * the account and starts its review, whose status toAnswer translates for the client. After that
 * the draft is closed, while answers and a change of contact still go through.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import { bankAccounts } from "../account.ts";
import { checkConsent, consentManifest, type SentConsent } from "../consents.ts";
import { bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";
import { openAccount, openRequestsOf, review } from "./identity-check.ts";
import { ownedBy } from "./owner.ts";
import { INDUSTRIES, REQUIREMENTS } from "./requirements.ts";

const PROFILE = "/api/brand/:brandId/financial-profile";
const PROVIDER = `${PROFILE}/providers/airwallex`;

/**
 * Names only the fields this code reads. Others that the client sends are stored and given back
 * too.
 */
interface Application {
  primary_contact?: { email?: string };
  account_details?: {
    business_details?: {
      business_name?: string;
      business_address?: { country_code?: string };
      business_start_date?: string;
      description_of_goods_or_services?: string;
    };
    business_person_details?: { first_name?: string }[];
  };
}

interface ProfileRow {
  /** The brand's. */
  id: string;
  /**
   * Goes up by one with each save, starting at 1, and must be sent back with the next save or the
   * submission.
   */
  revision: number;
  application: Application;
  /**
   * Set once the account exists; from then on saving and submitting are refused.
   */
  isSubmitted?: boolean;
  /**
   * True during the day that a change of contact takes, to hold off a second one.
   */
  isContactChanging?: boolean;
}

const profiles = table<ProfileRow>();
/**
 * Only the file's name is kept, with the brand that may cite it in an answer; the contents aren't
 * stored.
 */
const documents = table<{ id: string; brandId: string; filename: string }>();

/**
 * Needs an entry for each status an account can have, as toAnswer looks it up without a fallback.
 */
const SUBMISSION_STATES = {
  CREATED: "queued",
  SUBMITTED: "submitted",
  ACTION_REQUIRED: "action_required",
  ACTIVE: "active",
  SUSPENDED: "suspended",
};

/** Where each kind of question has its answer. */
const ANSWER_FIELDS: Record<string, string> = { document: "document_ids", confirmation: "confirmed" };

/**
 * Takes two fields as the sign of a complete form: what the business sells and the first person's
 * first name. It decides both the state shown and whether a submission is accepted.
 */
const isReady = ({ account_details: details }: Application) =>
  !!details?.business_details?.description_of_goods_or_services && !!details.business_person_details?.[0]?.first_name;

/** Of tax and identity numbers only the end is kept. */
const masked = (application: Application): Application =>
  JSON.parse(JSON.stringify(application), (name, value: unknown) =>
    name === "number" && typeof value === "string" ? `•••••${value.replaceAll(/\W/g, "").slice(-4)}` : value,
  );

function toAnswer(world: World, brandId: string) {
  const profile = profiles(world).find(brandId);
  // An account counts only if it came from a submitted profile; otherwise the list of submissions
  // stays empty.
  const account = profile?.isSubmitted && bankAccounts(world).find(brandId);
  return {
    financial_profile_enabled: !!world.brands.find(brandId)?.flagEnableFinancialProfiles,
    application: profile && {
      ...profile.application,
      id: `fp_${brandId}`,
      revision: profile.revision,
      state: isReady(profile.application) ? "ready" : "draft",
    },
    provider_submissions: account
      ? [{ provider: "airwallex", state: SUBMISSION_STATES[account.status], account_origin: "platform" }]
      : [],
    provider_capabilities: { airwallex: { submission_enabled: true, requirements: REQUIREMENTS } },
  };
}

/**
 * Throws unless the user has banking rights on the brand and isn't just its admin. Some routes
 * call it for that check alone and drop the id.
 */
const brandIdOf = (c: Context) => ownedBy(c, brandFor(c, "brand.banking")).id;

function profileOf(c: Context): ProfileRow {
  const profile = profiles(c.var.world).find(brandIdOf(c));
  if (!profile) throw bankRefusal(404, "FINANCIAL_PROFILE_NOT_FOUND", "Save your details first");
  return profile;
}

/**
 * A first save has no profile to compare with, so it needs no revision. After that a missing
 * revision is a conflict as well.
 */
function checkOpenAt(revision: unknown, profile: ProfileRow | undefined): void {
  if (profile?.isSubmitted) throw bankRefusal(409, "ALREADY_SUBMITTED", "These details are already with the bank");
  if (profile && revision !== profile.revision) throw bankRefusal(409, "VERSION_CONFLICT", "Someone else changed this");
}

const invalid = (message: string) => bankRefusal(400, "FINANCIAL_PROFILE_INVALID", message);

export function addFinancialProfiles({ app, world }: Api): void {
  app.get(PROFILE, (c) => c.json(toAnswer(world, brandIdOf(c))));

  app.post(PROFILE, async (c) => {
    const id = brandIdOf(c);
    const { revision, application = {} } = await readAttributes<{ revision?: number; application?: Application }>(c);
    // No await inside, so nothing can change the profile between the check of its revision and the
    // write.
    const answer = oncePerRequestKey(c, world, () => {
      const before = profiles(world).find(id);
      checkOpenAt(revision, before);
      const started = application.account_details?.business_details?.business_start_date ?? "";
      // Days as text compare in date order, and a missing date is "", which passes. The extra day
      // is for users whose calendar is ahead of UTC.
      if (started > toApiDay(world.now().getTime() + DAY))
        throw invalid("A business start date cannot be in the future.");
      // Masked before it is stored, so the whole number isn't kept. Saving a masked value again
      // does no harm: "•••••6789" loses its dots, keeps 6789 and gets the same mask.
      profiles(world).add({ id, revision: (before?.revision ?? 0) + 1, application: masked(application) });
      return toAnswer(world, id);
    });
    return c.json(answer);
  });

  app.post(`${PROFILE}/documents`, async (c) => {
    const brandId = profileOf(c).id;
    const { file } = await c.req.parseBody();
    // A text field arrives as a string and a missing one as undefined, so both are refused here
    // together with other file types. Only the name's ending is looked at, in upper or lower case.
    if (typeof file !== "object" || !/\.(pdf|png|jpe?g)$/i.test(file.name))
      throw bankRefusal(422, "UNSUPPORTED_DOCUMENT", "Add a PDF, PNG or JPEG file");
    const { id, filename } = documents(world).create({ brandId, filename: file.name });
    return c.json({ document: { public_id: id, filename } }, 201);
  });

  app.get(`${PROVIDER}/industry-categories`, (c) => {
    brandIdOf(c);
    return c.json({ items: INDUSTRIES });
  });

  app.get(`${PROVIDER}/consent-manifest`, (c) => {
    brandIdOf(c);
    return c.json(consentManifest(world, "account", c.req.query("country_code"), c.req.query("locale")));
  });

  app.post(`${PROVIDER}/submit`, async (c) => {
    const profile = profileOf(c);
    const { revision, consent } = await readAttributes<{ revision?: number; consent?: SentConsent }>(c);
    // Before anything is opened, so that the bank gets the revision the user has seen.
    checkOpenAt(revision, profile);
    const { id, application } = profile;
    if (!isReady(application)) throw invalid("These details aren't complete.");
    const business = application.account_details?.business_details;
    const countryCode = business?.business_address?.country_code ?? "";
    checkConsent(world, "account", countryCode, consent);
    const [businessName, email] = [business?.business_name ?? "", application.primary_contact?.email ?? ""];
    // openAccount refuses a second account for the brand. The new one has no open request, so
    // review hands it to the bank at once and the questions for a CREATED account are skipped.
    review(world, openAccount(world, { id, businessName, countryCode, email }));
    // Set last: if anything above throws, the draft stays open for changes.
    profile.isSubmitted = true;
    return c.json(toAnswer(world, id));
  });

  app.get(`${PROFILE}/requests`, (c) =>
    c.json({ items: openRequestsOf(world, brandIdOf(c)).map(({ id, questions }) => ({ id, questions })) }),
  );

  app.post(`${PROFILE}/requests/:requestId/answer`, async (c) => {
    const brandId = brandIdOf(c);
    const sent = await readAttributes<Record<string, unknown> & { document_ids?: string[] }>(c);
    const request = openRequestsOf(world, brandId).find(({ id }) => id === c.req.param("requestId"));
    const question = request?.questions.find(({ question_id }) => question_id === sent.question_id);
    // An unknown question and a request that has been fully answered end up here alike.
    if (!question) throw bankRefusal(409, "REQUEST_CLOSED", "The bank no longer asks this");
    // A document is answered in document_ids and a confirmation in confirmed; the other kinds use
    // their own name, so an address is expected in address.
    const field = ANSWER_FIELDS[question.kind] ?? question.kind;
    // An id that doesn't exist has no brand and so counts as foreign too.
    const isForeign = (id: string) => documents(world).find(id)?.brandId !== brandId;
    // An empty list is truthy, so document_ids needs its own test. A confirmation sent as false
    // counts as empty.
    const isEmpty = !sent[field] || sent.document_ids?.length === 0;
    refuseInvalid({ [field]: (isEmpty || sent.document_ids?.some(isForeign)) && "Answer the question" });
    question.answered = true;
    // Does nothing while another question is open; after the last one it starts the next wait. The
    // account must exist, because questions are only ever asked about one.
    review(world, bankAccounts(world).find(brandId)!);
    return c.json({});
  });

  app.post(`${PROVIDER}/primary-contact`, async (c) => {
    const profile = profileOf(c);
    const sent = await readAttributes<{ email?: string; request_id?: string }>(c);
    const { email = "" } = sent;
    // The callback only starts the change, which is why the route answers 202.
    oncePerRequestId(c, sent, () => {
      refuseInvalid({ email: !email.includes("@") && "Enter a valid email address" });
      if (profile.isContactChanging)
        throw bankRefusal(409, "PRIMARY_CONTACT_CHANGE_IN_PROGRESS", "A change is already in progress");
      profile.isContactChanging = true;
      // The old address stays in use for a day on the world's clock. Then the profile and the
      // account change together.
      world.clock.after(DAY, () => {
        profile.isContactChanging = false;
        profile.application.primary_contact = { email };
        // Before a submission there may be no account; the empty object then takes the address and
        // is thrown away.
        Object.assign(bankAccounts(world).find(profile.id) ?? {}, { email });
      });
    });
    return c.json({}, 202);
  });
}
