// What the page asks Meta itself, as the organiser's own Meta user.
import { useMutation, useQuery } from "@tanstack/react-query";
import { id, list, optional, parse, record, text, type Infer, type Schema } from "@/kernel/api/record";
import { loadMetaSdk, type GraphAnswer } from "@/kernel/meta-sdk";

export const MetaNamed = record({ id, name: text });

export const MetaAdAccount = record({ id, name: text, currency: text, owner: text, business: optional(MetaNamed) });
export type MetaAdAccount = Infer<typeof MetaAdAccount>;

export const AD_ACCOUNTS = "/me/adaccounts?fields=id,name,currency,owner,business";

/** The access token; null when the user doesn't sign in. */
export async function signInToMeta(scope: string): Promise<string | null> {
  const sdk = await loadMetaSdk();
  return new Promise((resolve) =>
    sdk.login(({ authResponse }) => resolve(authResponse?.accessToken ?? null), { scope }),
  );
}

export const useMetaSignIn = (scope: string) => useMutation({ mutationFn: () => signInToMeta(scope), gcTime: 0 });

/** Reads, or with a body writes. Meta's refusal is thrown with its own words. */
export async function askMeta(path: string, body?: object): Promise<GraphAnswer> {
  const sdk = await loadMetaSdk();
  const answer = await new Promise<GraphAnswer>((resolve) =>
    body ? sdk.api(path, "post", body, resolve) : sdk.api(path, resolve),
  );
  if (answer.error) throw new Error(answer.error.message);
  return answer;
}

/** Nothing that Meta says outlives the screen that asked. */
const ON_THIS_SCREEN = { gcTime: 0, staleTime: Infinity, retry: false };

/** A whole list. `data` grows page by page, and keeps what has arrived when a later page fails. */
export const useMetaList = <Row>(path: string, of: Schema<Row>) =>
  useQuery({
    ...ON_THIS_SCREEN,
    queryKey: ["meta", path],
    async queryFn({ client, queryKey }) {
      let rows: Row[] = [];
      let after: string | undefined;
      do {
        const cursor: string = after ? `${path.includes("?") ? "&" : "?"}after=${encodeURIComponent(after)}` : "";
        const { data, paging } = await askMeta(path + cursor);
        rows = [...rows, ...parse(list(of), data)];
        client.setQueryData(queryKey, rows);
        after = paging?.next && paging.cursors?.after;
      } while (after);
      return rows;
    },
  });

/** The name of an account's business, else of the person who owns it. */
export function useOwnerName({ business, owner }: MetaAdAccount): string | undefined {
  const person = useQuery({
    ...ON_THIS_SCREEN,
    queryKey: ["meta", `/${owner}`],
    queryFn: async () => parse(MetaNamed, await askMeta(`/${owner}`)),
    enabled: !business && !!owner,
  });
  return (business ?? person.data)?.name;
}
