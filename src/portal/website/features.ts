import * as channels from './channels';
import * as footer from './chrome/footer';
import * as menu from './chrome/menu';
import * as ticker from './chrome/ticker';
import * as firstPaint from './first-paint';
import * as forms from './forms';
import * as home from './home';
import * as campuses from './home/campuses';
import * as ecosystem from './home/ecosystem';
import * as latestNews from './home/news';
import * as opening from './home/opening';
import * as partners from './home/partners';
import * as programmes from './home/programmes';
import * as signup from './home/signup';
import * as teachers from './home/teachers';
import * as motion from './motion';
import * as navigation from './navigation';
import * as page from './page';
import * as about from './pages/about';
import * as article from './pages/article';
import * as brandKit from './pages/brand-kit';
import * as campus from './pages/campus';
import * as careers from './pages/careers';
import * as contact from './pages/contact';
import * as course from './pages/course';
import * as documentSet from './pages/document-set';
import * as documents from './pages/documents';
import * as ecosystemPage from './pages/ecosystem';
import * as news from './pages/news';
import * as policy from './pages/policy';
import * as pricing from './pages/pricing';
import * as quiz from './pages/quiz';
import * as thanks from './pages/thanks';
import * as preview from './preview';
import * as published from './published';
import * as siteView from './site-view';

/**
 * The website's features by their file, in the order in which their templates stand on the page. A new page is a
 * `.ts`, `.html` and `.css` of one name below `pages/`, and a line here.
 */
export const website = {
  'website/first-paint': firstPaint,
  'website/published': published,
  'website/preview': preview,
  'website/site-view': siteView,
  'website/navigation': navigation,
  'website/page': page,
  'website/forms': forms,

  'website/chrome/ticker': ticker,
  'website/chrome/menu': menu,

  'website/home': home,
  'website/home/opening': opening,
  'website/home/partners': partners,
  'website/home/programmes': programmes,
  'website/home/ecosystem': ecosystem,
  'website/home/teachers': teachers,
  'website/home/campuses': campuses,
  'website/home/news': latestNews,
  'website/home/signup': signup,

  'website/pages/course': course,
  'website/pages/ecosystem': ecosystemPage,
  'website/pages/about': about,
  'website/pages/campus': campus,
  'website/pages/news': news,
  'website/pages/article': article,
  'website/pages/policy': policy,
  'website/pages/documents': documents,
  'website/pages/document-set': documentSet,
  'website/pages/pricing': pricing,
  'website/pages/careers': careers,
  'website/pages/quiz': quiz,
  'website/pages/contact': contact,
  'website/pages/thanks': thanks,
  'website/pages/brand-kit': brandKit,

  'website/chrome/footer': footer,
  'website/channels': channels,
  'website/motion': motion,
};
