import { apiClient } from "@/kernel/api/api-client";
import { contentOf } from "@/kernel/api/record";

/** Something that keeps an account from being deleted. */
export interface DeletionBlocker {
  code: string;
  message: string;
  /** With "only_brand_owner": the brands that nobody else owns, and whether there are more of them. */
  brands?: { id: string; name: string }[];
  moreBrands?: boolean;
}

export const fetchDeletionBlockers = async (): Promise<DeletionBlocker[]> =>
  (contentOf((await apiClient.get("/user/deletion")).data) as { blockers: DeletionBlocker[] }).blockers;

/** The address is what the user typed to confirm; the server ends all their sessions. */
export const deleteAccount = (email: string) =>
  apiClient.delete("/user", { data: { data: { attributes: { email } } } });
