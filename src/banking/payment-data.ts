import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";

export interface BrandPaymentData {
  isStripeConnected: boolean;
}

const getBrandPaymentData = async (brandId: string) =>
  (await apiClient.get<{ data: BrandPaymentData }>(`brands/${brandId}/payment-data`)).data.data;

export const useBrandPaymentData = (brandId: string | undefined) =>
  useQuery({
    queryKey: ["brands", brandId, "payment-data"],
    queryFn: () => getBrandPaymentData(brandId ?? ""),
    enabled: !!brandId,
  });

/** The provider's page on which a brand connects its account. */
export const requestStripeConnectUrl = async (brandId: string): Promise<string> =>
  (await apiClient.post<{ data: { url: string } }>(`brands/${brandId}/payment-data/connect`)).data.data.url;
