const words = (...lines: string[]) => new Set(lines.join(' ').split(' '))

/** Endings that are set aside for tests and documentation: nobody receives mail there. */
export const RESERVED_ENDINGS = words('test example invalid localhost')

export const ALLOWED_ENDINGS = words(
  // Countries and regions
  'in eu uk us ca au nz ie de fr es it pt nl be ch at dk se no fi pl cz hu ro gr',
  'ae sa qa kw om sg my id th vn ph jp kr hk lk np bd za',
  // Endings of countries that people and companies everywhere use
  'me io co ai',
  // Endings for everybody
  'com org net edu gov mil int info biz name pro aero coop museum jobs mobi travel asia',
  'app dev tech software systems cloud digital network hosting online website site space',
  'store shop market media news blog studio design agency services solutions consulting',
  'company group global world email finance capital academy education health care',
)

export const BLOCKED_DOMAINS = words(
  // Throw-away mailboxes
  '10minutemail.com 10minutemail.net 10minutemail.org 20minutemail.com 30minutemail.com 33mail.com anonbox.net',
  'anonymbox.com burnermail.io byom.de chacuo.net crazymailing.com deadaddress.com discard.email discardmail.com',
  'discardmail.de disposable.com disposableaddress.com disposableinbox.com disposablemail.com dispostable.com',
  'dropmail.me easytrashmail.com emailfake.com emailondeck.com emailsensei.com emailtemporanea.com emltmp.com',
  'fakeinbox.com fakemailgenerator.com filzmail.com generator.email getairmail.com getnada.com grr.la',
  'guerrillamail.biz guerrillamail.com guerrillamail.de guerrillamail.info guerrillamail.net guerrillamail.org',
  'guerrillamailblock.com inboxalias.com inboxbear.com inboxkitten.com incognitomail.com incognitomail.org',
  'jetable.com jetable.net jetable.org kasmail.com mail-temp.com mailcatch.com maildrop.cc maileater.com',
  'mailexpire.com mailforspam.com mailinator.com mailinator.net mailinator.org mailmetrash.com mailnesia.com',
  'mailnull.com mailsac.com mailtemp.info mailtothis.com mintemail.com moakt.com mohmal.com mytemp.email',
  'mytrashmail.com nada.email nospamfor.us mailslurp.com onewaymail.com sharklasers.com shortmail.net sneakemail.com',
  'spam4.me spambog.com spambog.de spambox.us spamcowboy.com spamex.com spamfree24.org spamgourmet.com',
  'spamgourmet.net spamhole.com mail.gw mail.tm temp-mail.io temp-mail.org tempail.com tempinbox.com tempmail.com',
  'tempmail.eu tempmail.net tempmail.plus tempmailo.com tempr.email throwawaymail.com trash-mail.com trashmail.com',
  'trashmail.de trashmail.net trashmail.ws yopmail.com yopmail.fr yopmail.net',
  // Domains that people type in place of their own
  'example.com example.net example.org example.in example.co.in example.co.uk example.ca test.com test.net test.org',
  'test.in testing.com tester.com testmail.com testemail.com sample.com sample.net sample.org domain.com domain.net',
  'domain.org yourdomain.com mydomain.com company.com yourcompany.com mycompany.com website.com yourwebsite.com',
  'mywebsite.com yoursite.com mysite.com site.com youremail.com myemail.com yourmail.com noemail.com nomail.com',
  'fakemail.com fake.com dummy.com placeholder.com demo.com foo.com bar.com foobar.com baz.com asdf.com qwerty.com',
  'abc.com abcd.com xyz.com aaa.com acme.com none.com null.com nowhere.com invalid.com temp.com user.com username.com',
  'something.com whatever.com',
)
