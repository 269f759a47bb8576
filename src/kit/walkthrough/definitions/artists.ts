import { above, below, textsIn, walkthrough } from "../walkthrough";

const contractsTexts = (anchor: string) => textsIn(`eventContracts:walkthrough.${anchor}`);

export const contractsWalkthrough = walkthrough("em-contracts-v1", {
  header: below("em-contracts-header", contractsTexts("em-contracts-header")),
  views: below("em-contracts-views", contractsTexts("em-contracts-views")),
  new: below("em-contracts-new", contractsTexts("em-contracts-new")),
  list: above("em-contracts-list", contractsTexts("em-contracts-list")),
});
