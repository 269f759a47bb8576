/*
 * Shows a contract to the other party and takes their signature or refusal. The page gets the
 * contract's content with a digest of it, and signing has to send that digest back, which ties the
 * signature to the wording that was shown. Answering is kept apart from the link's own routes and
 * takes a row that its caller has already looked up, so other portals can use it too. What signing
 * or declining returns is written to the row in one place, under the request's key.
 */
import { createHash } from "node:crypto";
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import {
  CONTRACT,
  contracts,
  declineContract,
  documentOf,
  signContract,
  signedCopyOf,
  type ContractRow,
} from "../artists/contracts.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { amend } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { headerWithPlace, makeDemoLinks, openLink } from "./links.ts";

/** Tells whether a contract still says what its signer has read. */
const digestOf = (world: World, row: ContractRow) =>
  createHash("sha256")
    .update(JSON.stringify(documentOf(world, row)))
    .digest("hex");

const hasSigned = ({ status }: ContractRow) => status === "counterparty_signed" || status === "fully_signed";

/** A contract as its signer sees it. */
export const showToSigner = (world: World, row: ContractRow) => ({
  id: Number(row.id),
  title: row.title,
  status: row.status,
  can_sign: row.status === "sent",
  has_signed_copy: hasSigned(row),
  signatures: row.signatures,
  document: documentOf(world, row),
  document_sha256: digestOf(world, row),
});

interface SentAnswer {
  signer_name?: string;
  agree?: boolean;
  document_sha256?: string;
  consent_text?: string;
  reason?: string;
}

/** Signs or declines, as the last step of the request's path says. */
export async function answerContract(c: Context, world: World, row: ContractRow): Promise<void> {
  const sent = await readAttributes<SentAnswer>(c);
  function sign(): Partial<ContractRow> {
    // Outer spaces don't count: " A " trims to one character and is refused, as is a missing name.
    const name = sent.signer_name?.trim() ?? "";
    if (!sent.agree || !sent.consent_text || name.length < 2) throw new Refusal(400, "Agree and enter your name");
    // The digest is taken anew from the contract as it stands now. A change to the document since
    // the page was loaded gives another value, and a digest left out fails as well.
    if (sent.document_sha256 !== digestOf(world, row)) throw new Refusal(409, "This contract has changed meanwhile");
    return signContract(world, row, name);
  }
  function decline(): Partial<ContractRow> {
    if (!sent.reason?.trim()) throw new Refusal(400, "Enter a reason");
    return declineContract(world, row, sent.reason.trim());
  }
  // Chosen here but called within the keyed step. Everything that doesn't end in /sign declines,
  // so the routes that lead here have to keep these endings.
  const answer = c.req.path.endsWith("/sign") ? sign : decline;
  // answer() is evaluated before amend is entered, so a refusal thrown in it stops the write.
  oncePerRequestKey(c, world, () => amend(world, CONTRACT, row, answer()), sent);
}

/** Where the other party reads, signs or declines a contract. */
export function addContractLink({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "contract", eventId: "101", subjectId: "4", person: "Liv Aasen" });
  const path = "/api/links/contract/:token";

  function opened(c: Context) {
    const link = openLink(c, "contract");
    const row = contracts(world).find(link.subjectId);
    if (!row) throw new Refusal(404, "This contract doesn't exist any more");
    return { link, row };
  }
  const show = ({ link, row }: ReturnType<typeof opened>) => ({
    data: { ...headerWithPlace(world, link), contract: showToSigner(world, row) },
  });

  app.get(path, (c) => c.json(show(opened(c))));
  app.on("POST", [`${path}/sign`, `${path}/decline`], async (c) => {
    const found = opened(c);
    await answerContract(c, world, found.row);
    // Shows the row that was found before the answer, which counts on amend changing that row
    // itself.
    return c.json(show(found));
  });
  app.get(`${path}/signed-copy`, (c) => {
    const { row } = opened(c);
    // The other party's signature is enough: counterparty_signed has a copy already, before the
    // contract is fully_signed.
    if (!hasSigned(row)) throw new Refusal(404, "Nobody has signed this contract yet");
    return c.json({ data: { html: signedCopyOf(world, row) } });
  });
}
