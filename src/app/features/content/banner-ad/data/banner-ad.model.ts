export interface BannerAd {
  id: number;
  image: string;
  url: string | null;
}
