import type { Routes } from '@angular/router';
import { ChatListPageComponent } from './pages/chat-list-page.component';
import { ChatPageComponent } from './pages/chat-page.component';

export const CHAT_ROUTES: Routes = [{ path: ':chatId', component: ChatPageComponent }];

export const USER_CHAT_ROUTES: Routes = [{ path: '', component: ChatListPageComponent }];
