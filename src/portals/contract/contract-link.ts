/*
 * Reads the signing page behind a contract link and gives that page its actions: sign, decline and
 * fetch the signed copy. Signing and declining come from useContractAnswers, which learns here
 * that the page holds a single contract and that its path is the link's own. The signed copy
 * arrives as HTML and is then handed on to be saved under the contract's title.
 */
import { linkClient } from "@/kernel/api/api-client";
import { optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { saveContractHtml } from "@/artists/save-contract-html";
import { useContractsLabels } from "@/artists/useContractsLabels";
import { Organiser } from "../OrganiserMark";
import { linkPath, tokenLinkQuery } from "../token-link";
import { SignedContract, useContractAnswers } from "./signed-contract";

const SigningPage = record({
  organiser: optional(Organiser),
  event: record({ name: text, date: text, venueName: text }),
  // The link is for this one alone, which needs no id.
  contract: record({ ...SignedContract.fields, id: text }),
});
export type SigningPage = Infer<typeof SigningPage>;

export const contractLinkQuery = (token: string) => tokenLinkQuery({ kind: "contract", token, of: SigningPage });

export function useContractSigningActions(token: string) {
  const { failure } = useContractsLabels();
  const path = linkPath("contract", token);
  return {
    ...useContractAnswers({
      link: contractLinkQuery(token),
      contractsOf: ({ contract }) => [contract],
      // The contract isn't asked for its id: the token in the path already names it.
      pathOf: () => path,
    }),
    signedCopy: useWrite({
      failure,
      // The contract isn't needed for the request; it is passed so that onSuccess can take the
      // title from it.
      write: async (_: SignedContract) =>
        readAnswer(record({ html: text }), await linkClient.get(`${path}/signed-copy`)).html,
      onSuccess: (html, { title }) => saveContractHtml(html, title),
    }),
  };
}
