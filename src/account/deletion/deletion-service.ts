import { apiClient } from "@/kernel/api/api-client";

/** Something that keeps an account from being deleted. */
export interface DeletionBlocker {
  code: string;
  message: string;
  /** With "only_brand_owner": the brands that nobody else owns, and whether there are more of them. */
  brands?: { id: string; name: string }[];
  moreBrands?: boolean;
}

export const fetchDeletionBlockers = async (): Promise<DeletionBlocker[]> =>
  (await apiClient.get<{ data: { blockers: DeletionBlocker[] } }>("/user/deletion")).data.data.blockers;

/** The address is what the user typed to confirm; the server ends all their sessions. */
export const deleteAccount = (email: string) =>
  apiClient.delete("/user", { data: { data: { attributes: { email } } } });
