/*
 * Defines a contract as a link hands it out, and gives any page that holds such contracts the
 * actions to sign and decline them. The page says through its options how to read it again, which
 * contracts are in it and where each one's requests go. Each action pairs a write with an isDone
 * check, which tells from a page whether the write has taken effect, so that a lost answer needn't
 * count as a failure.
 */
import { linkClient } from "@/kernel/api/api-client";
import { flag, id, list, moment, optional, record, text, type Infer } from "@/kernel/api/record";
import type { ContractSigning } from "@/artists/ContractSignForm";
import { ContractDocument } from "@/artists/contracts";
import { useContractsLabels } from "@/artists/useContractsLabels";
import type { tokenLinkQuery } from "../token-link";
import { useLinkAction } from "../useLinkAction";

/** A contract as the other party gets it to sign. */
export const SignedContract = record({
  id,
  title: text,
  status: text,
  canSign: flag,
  hasSignedCopy: flag,
  signatures: list(record({ party: text, name: text, at: moment })),
  document: optional(ContractDocument),
  /** In place of `document`. */
  documentHtml: text,
  /** Of the document as it was sent: the signature is for no other. */
  documentSha256: text,
});
export type SignedContract = Infer<typeof SignedContract>;

/**
 * Undefined when the other party hasn't signed, and also when the server doesn't say who has.
 */
const ownSignature = ({ signatures }: SignedContract) => signatures.find(({ party }) => party === "counterparty");

interface ContractAnswersOptions<Page> {
  link: ReturnType<typeof tokenLinkQuery<Page>>;
  contractsOf: (page: Page) => SignedContract[];
  pathOf: (contract: SignedContract) => string;
}

/** Signs and declines, on every page that has a contract to sign. */
export function useContractAnswers<Page>({ link, contractsOf, pathOf }: ContractAnswersOptions<Page>) {
  const { t, failure } = useContractsLabels();
  // Finds the same contract in another reading of the page, or undefined when it is no longer
  // there.
  const nowIn = (page: Page, { id: contractId }: SignedContract) =>
    contractsOf(page).find((each) => each.id === contractId);
  return {
    sign: useLinkAction({
      link,
      failure,
      // The hash comes from the contract the signer had in front of them, which ties the signature
      // to that text: if the document has changed since, the two no longer agree.
      write: ({ contract, signerName, consent }: ContractSigning & { contract: SignedContract }, attempt) => {
        const body = { signer_name: signerName, agree: true, document_sha256: contract.documentSha256, ...consent };
        return linkClient.post(`${pathOf(contract)}/sign`, body, attempt);
      },
      // A contract that is gone or can still be signed isn't done. If the signature found is by
      // "Liv Aasen", it counts for a signer who typed that very name and not for another one.
      // Without a signature to compare, either signed status is enough.
      isDone(page, { contract, signerName }) {
        const now = nowIn(page, contract);
        if (!now || now.canSign) return false;
        const own = ownSignature(now);
        // The server may leave out who has signed.
        return own ? own.name === signerName : ["counterparty_signed", "fully_signed"].includes(now.status);
      },
      success: t("signing.signed"),
    }),
    decline: useLinkAction({
      link,
      failure,
      write: ({ contract, reason }: { contract: SignedContract; reason: string }, attempt) =>
        linkClient.post(`${pathOf(contract)}/decline`, { reason }, attempt),
      // A contract missing from the page gives undefined here, which doesn't count as declined.
      isDone: (page, { contract }) => nowIn(page, contract)?.status === "declined",
      success: t("signing.declined"),
    }),
  };
}
