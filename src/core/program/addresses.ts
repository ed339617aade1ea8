// Where the makers of this build can be reached. Whoever publishes a build sets these.

export const addresses = {
  /** Web sites that the program itself links to, each with or without "www.". */
  sites: ['quillmoor.example', 'maker.example'],
  /** The sync server, unless QUILLMOOR_SYNC_URL names another. */
  sync: 'https://sync.quillmoor.example',
  contact: 'hello@quillmoor.example',
  /** Where a phone gets a newer web view. */
  webViewStore: 'https://play.google.com/store/apps/details?id=com.google.android.webview',
  chromeStore: 'https://play.google.com/store/apps/details?id=com.android.chrome',
  /** The makers' name with its legal form, and their privacy page on one of the sites, such as "quillmoor.example/privacy". */
  maker: null as string | null,
  privacyPage: null as string | null,
  /** The hosts of the signed catalog of further stickers and of its pictures, each as "https://name". */
  stickerCatalog: null as string | null,
  stickerPictures: null as string | null,
  /** The public keys that may sign it, by their ids. Never a stand-in: a key of zeros accepts forged signatures. */
  stickerKeys: {} as Readonly<Record<string, string>>,
  /** The document of news, such as "https://quillmoor.example/news/news.json". */
  newsFeed: null as string | null,
  /** The host of the partners' study plans, as "https://name". */
  partnerApi: null as string | null,
  /** By a partner's id, the hosts whose pages may be told this install's id for that partner. */
  partnerHosts: {} as Readonly<Record<string, readonly string[]>>,
  /** The receivers of the daily ping and of the usage reports. */
  ping: null as string | null,
  usage: null as string | null,
  /** The https address of `update.json`, and the name in the certificate that signs the installers. Updates need both. */
  updateFeed: null as string | null,
  updatePublisher: null as string | null,
} as const
